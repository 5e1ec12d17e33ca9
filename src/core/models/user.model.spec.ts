/*
 * Checks how a response becomes a `User`, and how that user passes through the loyalty and profile
 * models. The tests share `member` and `answer`, so a constructor that changed its input would
 * affect later tests. The settings are global too, and are set again before each test.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { fetchTokenCipher } from './auth-token.model';
import { GorvelProfile } from './gorvel-profile.model';
import { LoyaltyContactProfile } from './loyalty-contact-profile.model';
import { PunchhUser } from './punchh.model';
import { User } from './user.model';

const member = {
  firstName: 'Ann',
  lastName: 'Lee',
  email: 'ann@example.com',
  phone: '9375550100',
  zipCode: '45402',
  loyaltyId: 'l-1',
  qrCode: 'M-0001',
  emailOptIn: true,
  termsAcceptDate: '2026-01-15T12:00:00.000Z',
};
/**
 * The two sections disagree on the first name, so the tests can tell which one was read: "Ann"
 * comes from `punchh`, "Anna" from `olo`.
 */
const answer = {
  userId: 'u-1',
  authToken: { token: 'tk9a', expiresAt: 1798761600000, refreshToken: 'rf7c' },
  profiles: { olo: { userId: 'm-1', firstName: 'Anna' }, punchh: member },
};

beforeAll(fetchTokenCipher);
beforeEach(() => Object.assign(CoreEnvironment, { supportsAPIv5: true, loyaltyProvider: 'PUNCHH' }));

test('a user is created from the member section of a response, and restored from storage', async () => {
  const sent = structuredClone(answer);
  const user = new User(answer);
  expect(answer).toEqual(sent);
  // The names come from the loyalty section, but `userguid` is the `olo` section's id, not "u-1".
  expect(user).toMatchObject({ ...member, firstname: 'Ann', emailaddress: 'ann@example.com', userguid: 'm-1' });
  expect(await user.authToken!.getRefreshToken()).toBe('rf7c');

  // The stored text has neither `profile` nor `profiles`, so the whole record is read as the
  // member.
  const restored = new User(JSON.parse(JSON.stringify(user)));
  expect(restored).toEqual(user);
  expect(await restored.authToken!.getRefreshToken()).toBe('rf7c');
});

test.each([
  ['the ordering section', { profiles: { olo: { firstName: 'Anna' } } }],
  ['the profile itself', { profile: { firstName: 'Anna' } }],
])('without a member section %s is read', (_name, data) => {
  expect(new User(data).firstname).toBe('Anna');
});

test('a loyalty member can be converted to the body of a profile update', () => {
  const loyal = new PunchhUser(new User(answer));
  expect(loyal).toMatchObject({ first_name: 'Ann', user_as_qrcode: 'M-0001', terms_and_conditions: true });
  // Converting a converted member must change nothing.
  expect(new PunchhUser(loyal)).toEqual(loyal);

  const { firstName, lastName, email, phone, zipCode } = member;
  const profile = new GorvelProfile(new LoyaltyContactProfile(loyal));
  expect(profile).toMatchObject({ firstName, lastName, email, phone, zipCode, emailOptIn: true });
  // A profile of one field must gain no other values; `toEqual` ignores fields that are
  // `undefined`.
  expect({ ...new GorvelProfile({ phone }) }).toEqual({ phone });
});

test('only the phone app keeps push tokens', () => {
  expect(new GorvelProfile({ gcm_token: 'g' }).pushTokens).toBeUndefined();
  // The setting is read during construction, so the expectation without push tokens has to come
  // first.
  CoreEnvironment.isMobileApp = true;
  expect(new GorvelProfile({ gcm_token: 'g' }).pushTokens).toMatchObject({ gcmToken: 'g' });
});
