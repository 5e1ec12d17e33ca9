import { CognitoUser } from '../../../core/models/credential.model';
import { GorvelProfile } from '../../../core/models/gorvel-profile.model';
import { LoyaltyContactProfile } from '../../../core/models/loyalty-contact-profile.model';
import { AppState } from '../../../core/state/app-state';
import { Environment } from '../../settings/environment';

/** Data that a member has added to the profile. The form also requires accepting the terms. */
export interface ProfileAddition {
  zipcode?: string;
  contactdetails?: string;
}

/** Returns the body of the update. The platform needs only changes, but the older account system all known fields. */
export function profileUpdate(
  { zipcode, contactdetails }: ProfileAddition,
  { authentication, cognitoUser }: Partial<AppState>,
): GorvelProfile | LoyaltyContactProfile {
  const phone = contactdetails?.replace(/\D/g, '');
  if (Environment.supportsAPIv5) {
    return new GorvelProfile({ zipCode: zipcode, phone: phone || authentication?.phone, termsAndConditions: true });
  }
  const known = new CognitoUser({ ...cognitoUser, ...(zipcode && { zipcode }) });
  const added = { terms_accept_date: true, contactdetails: phone || known.phone_number };
  return new LoyaltyContactProfile(Object.assign(known, added));
}
