/*
 * Submits the form for a new password against prepared answers, and checks what the member is
 * told, what stays in the fields and which session remains. `change` does the steps common to the
 * tests: it signs a member in, fills the form, submits it and returns the state after the alert.
 * The tests vary the answers to the change and to the sign-in with the new password, because a
 * lost or repeated request leaves open whether the password was saved.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member, offline } from '../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { screenOf } from '../../core/util/screen-fixture';
import { Environment } from '../settings/environment';
import { ChangePasswordComponent } from './change-password.component';

const typed = { currentpassword: 'Demo1234!', newpassword: 'Maple1234!', newpasswordconfirm: 'Maple1234!' };
const empty = { currentpassword: '', newpassword: '', newpasswordconfirm: '' };
const refused = (body: object) => new HttpErrorResponse({ status: 400, error: body });
/**
 * The answer to a sign-in that works. Its token "new" lets a test recognise the session that it
 * starts.
 */
const renewed = () => member({ authToken: { token: 'new', expiresAt: 1 } });

async function change(answers: { updatePassword: unknown; login: unknown; refreshAuthentication?: unknown }) {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  // Set before the component is created, because its `isOffered` reads this once, at creation.
  Object.assign(Environment, { supportsEditAccountInfo: true });
  const facade = facadeWith(answers);
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  facade.dispatch('AUTHENTICATE', member());
  // Watches from before the form exists: a sign-in that only follows from the password change must
  // not be reported as one by the member.
  const signInReports = vi.spyOn(TestBed.inject(EventStateActions), 'accountLogin');
  const fixture = TestBed.createComponent(ChangePasswordComponent);
  const { passwordForm } = fixture.componentInstance;
  passwordForm.setValue(typed);
  const screen = screenOf(fixture);
  await screen.settle();
  await screen.tap('Change Password');
  await vi.waitFor(() => expect(facade.alerts()).toHaveLength(1));
  expect(signInReports).not.toHaveBeenCalled();
  return { ...facade, told: facade.alerts()[0].title, fields: passwordForm.getRawValue() };
}

// The last value is the token expected afterwards. If the new session fails, there is none, though
// the member still counts as signed in.
test.each([
  ['the platform confirms it', {}, renewed(), 'new'],
  ['the response is lost, but the new password is valid', offline(), renewed(), 'new'],
  ['only the new session fails', {}, offline(), undefined],
])('reports the change if %s, and keeps the member signed in', async (_, updatePassword, login, token) => {
  const { told, fields, now } = await change({ updatePassword, login });
  expect(told).toBe('Account Information Saved Successfully');
  expect(fields).toEqual(empty);
  expect(now().authenticationOauth?.token).toBe(token);
  expect(now().authentication).toBeTruthy();
});

test('reports the change if the old password is refused, because the browser has sent the request twice', async () => {
  // Unlike the first refusal in the table below, this one comes with a refused refresh of the
  // session and a sign-in that works, so the change counts as made.
  const updatePassword = refused({ error: 'Incorrect username or password.' });
  const { told } = await change({ updatePassword, login: renewed(), refreshAuthentication: refused({}) });
  expect(told).toBe('Account Information Saved Successfully');
});

// Each answer goes with the words expected in the alert. A list of reasons becomes one text, "Too
// weak. Too short", while an unknown reason such as "No." gives the general message.
test.each([
  [refused({ error: 'Incorrect Username or Password.' }), 'You provided incorrect current password.'],
  [refused({ error: 'Attempt limit exceeded, try later.' }), 'Too many failed attempts. Please try again later.'],
  [refused({ errors: { current_password: ['is wrong'] } }), 'Current Password invalid. Please try again.'],
  [refused({ errors: { user: { password: 'cannot be same' } } }), 'Please try using a different password'],
  [refused({ errors: { password: ['Too weak', 'Too short'] } }), 'Too weak. Too short'],
  [refused({ error: 'No.' }), 'There was an error resetting your password'],
  [offline(), /connection/],
])('shows the reason for a failure, and keeps the input: %#', async (updatePassword, words) => {
  const { told, fields, sent } = await change({
    updatePassword,
    login: refused({ error: 'INCORRECT_USERNAME_OR_PASSWORD' }),
  });
  expect(told).toMatch(words);
  expect(fields).toEqual(typed);
  // A refusal costs no second attempt, because the platform locks accounts after some.
  expect(sent.includes('login')).toBe(updatePassword.status === 0);
});
