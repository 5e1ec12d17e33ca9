import { BaseModel, copyOf, ModelData } from './base.model';

/** An account to be made in a Cognito user pool, as the older platform takes it. */
export class CognitoSignUp extends BaseModel {
  user!: {
    email: string;
    first_name: string;
    last_name: string;
    password: string;
    redirect_uri?: string;
    phone_number: string | null;
    birthdate: string | null;
    zipcode: string;
    terms_and_conditions: boolean;
  };
  optin?: boolean;
  marketingsms?: boolean;
  gorvel: { kountSessionID: string } | null = null;
  /** The answer to the bot challenge. */
  response: string | null = null;

  /** Forms of the loyalty program have names of their own for what the member agrees to. */
  constructor(
    data?: ModelData<
      CognitoSignUp & { marketing_email_subscription: unknown; marketing_pn_subscription: unknown }
    > | null,
  ) {
    super();
    const record = copyOf(data);
    const { marketing_email_subscription: email, marketing_pn_subscription: messages } = record;
    this.initialize({ optin: email, marketingsms: messages, ...record });
  }
}
