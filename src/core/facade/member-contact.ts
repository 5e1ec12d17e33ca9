import { ContactDetails, ContactOptions } from '../models/contact.model';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { User } from '../models/user.model';

export interface ContactChoice {
  sms_opt_in?: boolean;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
}

/** Reads and changes how a member may be contacted. */
export interface MemberContact {
  contactOptions(user: User): Promise<ContactOptions>;
  updateContactOptions(user: User, options: ContactChoice): Promise<unknown>;
  contactDetails(user: User): Promise<ContactDetails>;
  updateContactDetails(user: User, details: ContactDetails): Promise<ContactDetails>;
}

/** For platforms since version 5, which store the contact options in the member's profile. */
export class ContactInProfile implements MemberContact {
  constructor(private readonly updateUser: (profile: GorvelProfile) => Promise<void>) {}

  async contactOptions({ emailOptIn, smsOptIn }: User): Promise<ContactOptions> {
    return new ContactOptions({ emailreceipts: emailOptIn, sms_opt_in: smsOptIn });
  }

  updateContactOptions({ email, phone }: User, options: ContactChoice): Promise<void> {
    const { sms_opt_in, marketing_email_subscription, marketing_pn_subscription } = options;
    const changes = {
      smsOptIn: sms_opt_in,
      emailOptIn: marketing_email_subscription,
      pushOptIn: marketing_pn_subscription,
    };
    return this.updateUser(new GorvelProfile({ ...changes, email, phone }));
  }

  async contactDetails({ phone }: User): Promise<ContactDetails> {
    return new ContactDetails({ contactdetails: phone });
  }

  async updateContactDetails(_user: User, { contactdetails }: ContactDetails): Promise<ContactDetails> {
    await this.updateUser(new GorvelProfile({ phone: contactdetails }));
    return new ContactDetails({ contactdetails });
  }
}
