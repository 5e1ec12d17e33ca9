import { CognitoUser } from '../../../core/models/credential.model';
import { GorvelProfile } from '../../../core/models/gorvel-profile.model';
import { LoyaltyContactProfile } from '../../../core/models/loyalty-contact-profile.model';
import { AppState } from '../../../core/state/app-state';
import { Environment } from '../../settings/environment';

/** What a member has added to her profile. She has accepted the terms as well, or she could not have sent it. */
export interface ProfileAddition {
  zipcode?: string;
  contactdetails?: string;
}

/** The request for it. The platform keeps what is not sent; the older account system wants everything that it knows again. */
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
