/*
 * Maps a profile and optional preferences to one flat record, with consents as statuses and the
 * birthday as a `Date`.
 */
import { Preferences } from '../../core/account/preferences';
import { ProfileFields } from '../../core/account/settings-profile';
import { MParticleSubscriptionStatus as Status } from '../../core/native/mparticle';
import { birthdayToSend } from '../../core/util/account-form.validators';
import { dayjs } from '../../core/util/date';

/** Returns the data for the customer-data service after a member has changed the profile. */
export function profileReport(profile: ProfileFields, options?: Preferences): Record<string, unknown> {
  const birthday = birthdayToSend(profile.birthday);
  const status = (isWanted: boolean) => (isWanted ? Status.Subscribed : Status.Unsubscribed);
  // Spreading a missing value adds nothing: without `options` both consent fields are absent
  // instead of "unsubscribed", and without a birthday there is no `dob`.
  return {
    $firstname: profile.firstname,
    $lastname: profile.lastname,
    $mobile: profile.contactdetails,
    ...(options && { optin_email: status(options.optin), optin_sms: status(options.marketingsms) }),
    ...(birthday && { dob: dayjs(birthday, 'MM/DD/YYYY').toDate() }),
  };
}
