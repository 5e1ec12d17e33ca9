/*
 * Wraps the records of SessionM's offer, message and sign-up calls in model classes. Each
 * constructor takes a record, or nothing, and hands it to `initialize` after `super()`. Only the
 * offer list converts its nested entries first.
 */
import { BaseModel, ModelData, withModels } from './base.model';
import { SessionMUserOffer } from './sessionm.model';

export class SessionMRewardStore extends BaseModel {
  id!: string;

  constructor(data?: ModelData<SessionMRewardStore> | null) {
    super();
    this.initialize(data);
  }
}

export class SessionMUserOffers extends BaseModel {
  user_offers?: SessionMUserOffer[];

  constructor(data?: ModelData<SessionMUserOffers> | null) {
    super();
    // Turns the entries into `SessionMUserOffer`, since plain records would lack getters such as
    // `getName()`.
    this.initialize(withModels(data, { user_offers: SessionMUserOffer }));
  }
}

/** A message in the member's inbox. */
export class SessionMMessage extends BaseModel {
  constructor(data?: object | null) {
    super();
    this.initialize(data);
  }
}

/** A refusal of SessionM, which it sends with a success status. */
export class SessionMErrors extends BaseModel {
  constructor(data?: object | null) {
    super();
    this.initialize(data);
  }
}

export class SessionMRegistrationRequest extends BaseModel {
  /**
   * The credentials sit one level down, as in `{ user: { email, password } }`.
   */
  user!: { email: string; password: string };

  constructor(data?: ModelData<SessionMRegistrationRequest> | null) {
    super();
    this.initialize(data);
  }
}

/** The response to a sign-up. */
export class SessionMRegistration extends BaseModel {
  status?: string;
  user?: { email?: string };

  constructor(data?: ModelData<SessionMRegistration> | null) {
    super();
    this.initialize(data);
  }
}
