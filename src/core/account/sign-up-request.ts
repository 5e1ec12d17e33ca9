/*
 * Converts the raw sign-up form into one of two request shapes, and converts the answer into the
 * account that waits for its code. Both functions only compute a result from their arguments and
 * `CoreEnvironment`, and send nothing. The caller sends the request first, and passes the answer
 * on only if it is one of the two pending kinds.
 */
import { CognitoSignUp } from '../models/cognito-sign-up.model';
import { PendingAccountConfirmation, PendingProfileVerification } from '../models/credential.model';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { CoreEnvironment } from '../settings/core-environment';
import { birthdayToSend } from '../util/account-form.validators';
import { UnconfirmedAccount } from '../util/identity-failure';

/** The content of the sign-up form. */
export interface NewMember {
  first_name: string;
  last_name: string;
  email: string;
  phone: string;
  password: string;
  terms_and_conditions: boolean;
  birthday: string;
  zip: string;
  email_promo: boolean;
  push_notifications: boolean;
}

/** The sign-up request in the format of the platform's version. */
export function signUpRequest(member: NewMember, kountSessionID: string): GorvelProfile | CognitoSignUp {
  const { first_name, last_name, password, zip, terms_and_conditions } = member;
  const email = member.email.toLowerCase();
  // Keeps only the digits: "(555) 123-4567" becomes "5551234567". An entry without digits is sent
  // as null, not as an empty string.
  const phone = member.phone.replace(/\D/g, '') || null;
  const birthday = birthdayToSend(member.birthday);
  const redirectUri = CoreEnvironment.cognitoRedirectUri;
  // This format nests the member under `user` and passes `zip` on as entered, even when it is
  // empty. The flat profile below sends null instead.
  if (!CoreEnvironment.supportsAPIv5) {
    return new CognitoSignUp({
      user: {
        email,
        first_name,
        last_name,
        password,
        redirect_uri: redirectUri,
        phone_number: phone,
        birthdate: birthday,
        zipcode: zip,
        terms_and_conditions,
      },
      optin: member.email_promo,
      marketingsms: member.push_notifications,
      gorvel: { kountSessionID },
    });
  }
  // The country follows from the zip code: "90210" gives USA, while "K1A 0B1" gives CAN because it
  // isn't all digits. With an empty zip, `zipCode` is null and `country` stays an empty string.
  const profile = {
    email,
    firstName: first_name,
    lastName: last_name,
    password,
    redirectUri,
    phone,
    birthday,
    zipCode: zip || null,
    country: zip && (/^\d+$/.test(zip) ? 'USA' : 'CAN'),
    emailOptIn: member.email_promo,
    termsAndConditions: terms_and_conditions,
    marketingSms: member.push_notifications,
    kountSessionID,
  };
  return new GorvelProfile(profile);
}

export type PendingSignUp = PendingProfileVerification | PendingAccountConfirmation;
type OlderAnswer = PendingAccountConfirmation & { user?: UnconfirmedAccount };

/** Returns the new account, which still needs its confirmation code. */
export function waitingAccount(answer: PendingSignUp, email: string): UnconfirmedAccount {
  // This kind of answer carries no address, so the e-mail comes from the form. A missing id
  // becomes an empty string, because `sub` must be a string here.
  if (answer instanceof PendingProfileVerification) {
    return { sub: answer.userId ?? '', email, deliveryMedium: answer.deliveryMedium ?? undefined };
  }
  // `code` collects the fields that remain, and the next line renames two of them. A `user` inside
  // the answer is returned unchanged; otherwise `username` takes precedence over the form's
  // e-mail.
  const { user, sub = '', username, ...code } = answer as OlderAnswer;
  const { confirmationCodeDeliveryMedium: deliveryMedium, confirmationCodeDestination: codeDestination } = code;
  return user ?? { sub, email: username ?? email, deliveryMedium, codeDestination };
}
