import { ValidatorFn, Validators } from '@angular/forms';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { User } from '../models/user.model';
import { birthdayToSend, monthDayRule } from '../util/account-form.validators';
import { invalidCharValidator } from '../util/form.validators';
import { KeptForm } from './kept-form';
import { Preferences } from './preferences';

/** Fields of the profile that members can change. */
export interface ProfileFields {
  firstname: string;
  lastname: string;
  /** The formatted phone number. */
  contactdetails: string;
  zip: string;
  /** Only asked for if unknown. */
  birthday: string;
}

/** Known fields, from any source. */
export type KnownProfile = Partial<Pick<User, 'firstname' | 'lastname' | 'phone' | 'zipCode' | 'birthday'>>;

/** Requires a value only in an edited field, so that a missing zip code doesn't prevent other changes. */
const requiredOnceTyped: ValidatorFn = (control) => (control.dirty ? Validators.required(control) : null);

export function profileForm(): KeptForm<ProfileFields> {
  const name = [Validators.required, Validators.maxLength(30), invalidCharValidator()];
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

/** The request with the changes. The platform keeps fields that aren't sent. */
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
