/*
 * Combines what a new member entered with where and when it happened into one flat record. The
 * source and the date each fill more than one field, so the account and the consents refer to the
 * same sign-up.
 */
import { NewMember } from '../../core/account/sign-up-request';
import { MParticlePlatform, MParticleSubscriptionStatus } from '../../core/native/mparticle';
import { birthdayToSend } from '../../core/util/account-form.validators';
import { dayjs } from '../../core/util/date';

interface Registration {
  /** Where the member signed up. */
  source: MParticlePlatform;
  page: string;
  /** When the form was opened. */
  date: string;
}

/** Returns the data for the customer-data service about a new member. */
export function registrationReport(member: NewMember, { source, page, date }: Registration) {
  // Without a birthday, `dob` is still part of the record, though not as a `Date`; `profileReport`
  // leaves the field out instead.
  const birthday = birthdayToSend(member.birthday);
  return {
    $firstname: member.first_name,
    $lastname: member.last_name,
    $mobile: member.phone,
    dob: birthday ? dayjs(birthday, 'MM/DD/YYYY').toDate() : '',
    optin_email: subscription(member.email_promo),
    email_source: source,
    email_source_content: page,
    optin_push: subscription(member.push_notifications),
    account_creation_date: date,
    account_creation_source: source,
    accepted_digital_TandC: member.terms_and_conditions,
    accepted_digital_TandC_date: date,
  };
}

/**
 * Turns a ticked or empty box into the status that the service expects.
 */
function subscription(isWanted: boolean): MParticleSubscriptionStatus {
  return isWanted ? MParticleSubscriptionStatus.Subscribed : MParticleSubscriptionStatus.Unsubscribed;
}
