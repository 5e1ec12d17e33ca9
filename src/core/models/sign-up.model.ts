/*
 * Holds the form's values, starting from `null` or false; `initialize` must follow `super()`, or
 * these defaults would overwrite the given data.
 */
import { BaseModel, ModelData } from './base.model';

/** The sign-up form of the ordering platform's own users. */
export class SignUp extends BaseModel {
  contactnumber: string | null = null;
  emailaddress: string | null = null;
  firstname: string | null = null;
  lastname: string | null = null;
  marketing_email_subscription = false;
  terms_and_conditions = false;
  password: string | null = null;

  constructor(data?: ModelData<SignUp> | null) {
    super();
    this.initialize(data);
  }
}
