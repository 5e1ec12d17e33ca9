import { BaseModel, copyOf, ModelData } from './base.model';

/** A sign-up for a Cognito user pool, in the format of the older platform. */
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
  /** The result of the bot challenge. */
  response: string | null = null;

  /** Forms of the loyalty program use other names for `optin` and `marketingsms`. */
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
