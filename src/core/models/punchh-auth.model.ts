import { OAuthToken } from './auth-token.model';
import { BaseModel, ModelData, withModels } from './base.model';
import { PunchhUser } from './punchh.model';

/** A loyalty member and their session. */
export class PunchhAuthResult extends BaseModel {
  oauth?: OAuthToken;
  user?: PunchhUser;

  constructor(data?: (ModelData<PunchhAuthResult> & { access_token?: object }) | null) {
    super();
    this.initialize(withModels(data, { user: PunchhUser }));
    if (data?.access_token) this.oauth = new OAuthToken(data.access_token);
  }
}

/** The result of Sign in with Apple, in the format of the loyalty program. */
export class PunchhAppleConnect extends BaseModel {
  user!: {
    first_name?: string | null;
    last_name?: string | null;
    external_source_id: string;
    authorization_code: string;
  };
  state?: string | null;

  constructor(data?: ModelData<PunchhAppleConnect> | null) {
    super();
    this.initialize(data);
  }
}

/** For other brands: another name for the same class. */
export const AppleConnectRequest = PunchhAppleConnect;
export type AppleConnectRequest = PunchhAppleConnect;
