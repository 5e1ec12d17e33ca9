import { ValidatorFn, Validators } from '@angular/forms';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { User } from '../models/user.model';
import { birthdayToSend, monthDayRule } from '../util/account-form.validators';
import { KeptForm } from './kept-form';
import { Preferences } from './preferences';

/** What a member can change of her profile. */
export interface ProfileFields {
  firstname: string;
  lastname: string;
  /** Her telephone, as it is read. */
  contactdetails: string;
  zip: string;
  /** Only as long as nobody knows it. */
  birthday: string;
}

/** What is known of her, wherever it is kept. */
export type KnownProfile = Partial<Pick<User, 'firstname' | 'lastname' | 'phone' | 'zipCode' | 'birthday'>>;

/** Who never told where she lives can still change her name. */
const requiredOnceTyped: ValidatorFn = (control) => (control.dirty ? Validators.required(control) : null);

export function profileForm(): KeptForm<ProfileFields> {
  const name = [Validators.required, Validators.maxLength(30)];
  return new KeptForm<ProfileFields>(
    { firstname: '', lastname: '', contactdetails: '', zip: '', birthday: '' },
    {
      firstname: name,
      lastname: name,
      contactdetails: [Validators.required, Validators.minLength(14)],
      zip: [requiredOnceTyped, Validators.minLength(5), Validators.maxLength(5)],
      birthday: [monthDayRule()],
    },
  );
}

/** The request for what has changed. The platform keeps what is not sent. */
export function profileUpdate(profile: Partial<ProfileFields>, options: Partial<Preferences>): GorvelProfile {
  return new GorvelProfile({
    firstName: profile.firstname,
    lastName: profile.lastname,
    phone: digitsOf(profile.contactdetails),
    zipCode: profile.zip,
    birthday: birthdayToSend(profile.birthday) ?? undefined,
    emailOptIn: options.optin,
    pushOptIn: options.pushOptIn,
    smsOptIn: options.marketingsms,
    marketingSms: options.marketingsms,
  });
}

export function digitsOf(phone?: string | null): string | undefined {
  return phone?.replace(/\D/g, '');
}
