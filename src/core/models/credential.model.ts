import { BaseModel, copyOf, ModelData } from './base.model';

export class Login extends BaseModel {
  login: string | null = null;
  password: string | null = null;

  constructor(data?: ModelData<Login> | null) {
    super();
    this.initialize(data);
  }
}

/** A sign-in to the ordering platform with a token of another service or site. */
export class SocialLoginRequest extends BaseModel {
  static readonly PROVIDER_GOOGLE = 'google';

  provider: string | null = null;
  providertoken: string | null = null;
  provideruserid: string | null = null;
  contactnumber: string | null = null;
  basketid: string | null = null;
  authtoken: string | null = null;

  constructor(data?: ModelData<SocialLoginRequest> | null) {
    super();
    this.initialize(data);
  }
}

/** Thanx identifies a member only by the code that its sign-in page returns. */
export class ThanxLogin extends BaseModel {
  code: string | null = null;

  constructor(data?: ModelData<ThanxLogin> | null) {
    super();
    this.initialize(data);
  }
}

/** A sign-in with a separate identity provider. */
abstract class ProviderLogin extends BaseModel {
  code: string | null = null;
  email: string | null = null;
  password: string | null = null;

  constructor(data?: ModelData<ProviderLogin> | null) {
    super();
    this.initialize(data);
  }
}

export class PunchhLogin extends ProviderLogin {}

export class SessionMLogin extends ProviderLogin {}

export class CognitoLogin extends ProviderLogin {
  /** The result of the bot challenge. */
  response: string | null = null;

  constructor(data?: ModelData<CognitoLogin> | null) {
    super();
    this.initialize(data);
  }
}

export class PunchhSignUp extends BaseModel {
  user!: { email: string; password: string };

  constructor(data?: ModelData<PunchhSignUp> | null) {
    super();
    this.initialize(data);
  }
}

/** The result of Sign in with Apple, as the device returns it. */
export class AppleSignInRequest extends BaseModel {
  constructor(data?: object | null) {
    super();
    this.initialize(data);
  }
}

/** A sign-up that waits for the confirmation code, which was sent to the new member. */
export class PendingProfileVerification extends BaseModel {
  deliveryMedium: string | null = null;
  userId: string | null = null;

  constructor(data?: ModelData<PendingProfileVerification> | null) {
    super();
    this.initialize(data);
  }
}

/** An account that needs its confirmation code. Only in memory, never in storage. */
export class PendingAccountConfirmation extends BaseModel {
  confirmationCodeDeliveryMedium?: string;
  userId?: string;
  email?: string;
  /** Encrypted with `userId`. */
  password?: string;
  // Field names of the older sign-up.
  confirmationCodeDestination?: string;
  sub?: string;
  username?: string;
  /** The password, encrypted with `sub`. */
  spd?: string;

  constructor(data?: ModelData<PendingAccountConfirmation> | null) {
    super();
    this.initialize(data);
  }
}

/** The attributes of a Cognito user. Removes the prefix "custom:". */
export class CognitoUser extends BaseModel {
  zipcode: string | null = null;
  email?: string;
  phone_number?: string;

  constructor(data?: (ModelData<CognitoUser> & Record<`custom:${string}`, unknown>) | null) {
    super();
    const record = copyOf(data);
    for (const key of Object.keys(record).filter((name) => name.includes('custom:'))) {
      const value = record[key];
      delete record[key];
      record[key.replace('custom:', '')] = value === 'true' || value === 'false' ? value === 'true' : value;
    }
    this.initialize(record);
  }
}
