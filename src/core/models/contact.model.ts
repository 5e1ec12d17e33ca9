/*
 * Holds a guest's contact details and message preferences, turning text flags into booleans before
 * they are copied.
 */
import { BaseModel, copyOf, ModelData } from './base.model';

export class ContactOptions extends BaseModel {
  followups = true;
  upsell = true;
  emailreceipts = true;
  optin: boolean | null = null;
  sms_opt_in?: boolean;

  constructor(data?: ModelData<ContactOptions> | null) {
    super();
    const record = copyOf(data);
    // Older versions of the platform send these two as strings.
    for (const key of ['emailreceipts', 'optin']) {
      // Only the exact text "true" gives true; "True" or an empty string gives false. Booleans and
      // null pass through unchanged.
      if (typeof record[key] === 'string') record[key] = record[key] === 'true';
    }
    this.initialize(record);
  }
}

export class ContactDetails extends BaseModel {
  contactdetails: string | null = null;

  constructor(data?: ModelData<ContactDetails> | null) {
    super();
    this.initialize(data);
  }
}
