/*
 * Checks that the consents for email and text messages reach separate fields. Each case sets them
 * to opposite values, so a mix-up of the two would fail.
 */
import { ProfileFields } from '../../core/account/settings-profile';
import { profileReport } from './profile-report';

const ann: ProfileFields = { firstname: 'Ann', lastname: 'Lee', contactdetails: '', zip: '', birthday: '' };

test.each([
  [
    { optin: true, marketingsms: false },
    { optin_email: 'subscribed', optin_sms: 'unsubscribed' },
  ],
  [
    { optin: false, marketingsms: true },
    { optin_email: 'unsubscribed', optin_sms: 'subscribed' },
  ],
])('reports each box separately: %j', (options, report) => {
  expect(profileReport(ann, options as never)).toMatchObject(report);
});
