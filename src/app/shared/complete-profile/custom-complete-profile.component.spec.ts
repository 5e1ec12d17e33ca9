/*
 * Runs the complete-profile dialog together with its child components, against prepared server
 * answers. `open` fills the state, creates the dialog in one mode and returns helpers to type, tap
 * and read alerts, plus the spy that stands for closing. The tests then compare the alerts, the
 * state and the number of closings. They cover the confirmation code, the resend, changes from
 * another tab and the data sent for a profile.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { confirmationOf } from '../../../core/account/pending-confirmation';
import { facadeWith, member, offline } from '../../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../../core/i18n/default-translations';
import { AppStateActionType as Type } from '../../../core/state/app-state';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { MParticleService } from '../../analytics/mparticle.service';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { CustomCompleteProfileComponent } from './custom-complete-profile.component';

const refused = (error: string) => new HttpErrorResponse({ status: 400, error: { error } });

/**
 * The order matters: the state and the translations have to be ready before the component is
 * created, because it reads the pending confirmation and its message in field initializers. The
 * dialog also takes the first member record as its starting point and reacts only to later
 * changes.
 */
async function open(mode: Modes, answers: Record<string, unknown> = {}) {
  const close = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      { provide: IonModalToken, useValue: { dismiss: close } },
      { provide: CustomAnalyticsService, useValue: { signUpFailed: vi.fn() } },
      { provide: MParticleService, useValue: { setUserAttribute: vi.fn(), logMParticleEvent: vi.fn() } },
    ],
  });
  const facade = facadeWith(answers);
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  if (mode === Modes.CODE_CONFIRMATION) {
    const account = { sub: 'u-1', email: 'ann@example.com' };
    facade.dispatch(Type.PENDING_ACCOUNT_CONFIRMATION, confirmationOf(account, 'Demo1234!'));
  } else facade.dispatch(Type.AUTHENTICATE, member({ phone: '9375550100' }));
  const bindings = [inputBinding('mode', () => mode)];
  const screen = screenOf(TestBed.createComponent(CustomCompleteProfileComponent, { bindings }));
  await screen.settle();
  // Setting `value` from code fires no event, so the `input` event is needed for the form control
  // to take the text.
  const fill = async (name: string, value: string) => {
    const field = screen.element.querySelector<HTMLInputElement>(`[formcontrolname=${name}]`)!;
    field.value = value;
    field.dispatchEvent(new Event('input'));
    await screen.settle();
  };
  return { ...facade, ...screen, close, fill };
}

// After the name, each row has the answer of `verifyUser`, the title of the alert, a pattern for
// its text, and how often the dialog closes. The last two rows are correct codes without a
// sign-in, so the dialog closes and the member is sent to log in.
test.each([
  ['the right code', member(), 'Account Created!', /earning Zivar/, 1],
  ['a wrong code', refused('Invalid verification code.'), 'Account update failed', /^Invalid verification code/, 0],
  ['an old code', refused('Code has expired, <b>again</b>.'), 'Account update failed', /<b>again/, 0],
  ['no connection', offline(), 'Account update failed', /Check your connection/, 0],
  ['another password', refused('ERROR_INCORRECT_USERNAME_OR_PASSWORD'), 'Your account is confirmed!', /log in/, 1],
  ['no token', {}, 'Your account is confirmed!', /log in/, 1],
])('shows the result after %s', async (_, verifyUser, title, text, closed) => {
  const verify = vi.fn(() => verifyUser);
  const { fill, tap, alerts, close, now } = await open(Modes.CODE_CONFIRMATION, { verifyUser: verify });
  // The space checks that the code is sent without whitespace.
  await fill('confirmationCode', '123 456');
  await tap('Submit');
  // Waiting for the alert is enough for the checks below, because the dialog closes before it
  // shows a success or the request to log in.
  await vi.waitFor(() => expect(alerts()).toHaveLength(1));
  expect(verify).toHaveBeenCalledWith({ code: '123456', email: 'ann@example.com', password: 'Demo1234!' });
  expect(alerts()[0]).toMatchObject({ title, description: [expect.stringMatching(text)] });
  expect(close).toHaveBeenCalledTimes(closed);
  // The pending confirmation leaves the state exactly when the dialog closes. After a failure it
  // stays for the next attempt.
  expect(!now().pendingAccountConfirmation).toBe(!!closed);
});

test('a code that failed to send is not shown as sent, and can be requested again immediately', async () => {
  // Has to come before `open`, because the constructor of the code form starts the timer for the
  // first offer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'Date'] });
  const { tap, text, control, settle } = await open(Modes.CODE_CONFIRMATION, { resendConfirmationCode: offline() });
  // `control` throws if there is no such button, which shows that nothing is offered before the 10
  // seconds are over.
  expect(() => control('Resend code')).toThrow();
  await vi.advanceTimersByTimeAsync(10_000);
  await settle();
  await tap('Resend code');
  await settle();
  expect(text('[role=alert]')).toMatch(/Check your connection/);
  expect(text()).not.toContain('Code sent');
  // No time has been advanced since the tap, so the offer is back without the 30 seconds that
  // follow a success.
  expect(control('Resend code')).toBeTruthy();
});

test.each([
  ['signs out', null],
  ['completes the profile', member({ phone: '9375550100', termsAcceptDate: '2026-01-02' })],
])('the dialog closes if the member %s in another tab', async (_, record) => {
  const { close, dispatch, alerts } = await open(Modes.ZIPCODE);
  // Another first name leaves `termsAcceptDate` as it was, so this update must not close the
  // dialog.
  dispatch(Type.AUTHENTICATE, member({ firstname: 'Ann' }));
  expect(close).not.toHaveBeenCalled();
  dispatch(Type.AUTHENTICATE, record);
  await vi.waitFor(() => expect(close).toHaveBeenCalledTimes(1));
  // The dialog closes silently here, without the welcome that follows a profile completed in this
  // tab.
  expect(alerts()).toEqual([]);
});

// Each row has a mode and the fields that must be sent. In the terms mode nothing is typed, and
// the phone number is the one from the member's record.
test.each([
  [Modes.ZIPCODE, { zipCode: '45402', phone: '9375550188', termsAndConditions: true }],
  [Modes.TERMS, { phone: '9375550100', termsAndConditions: true }],
])('%s does not send the e-mail address, because another tab may have changed it', async (mode, sent) => {
  const updateUser = vi.fn(() => member());
  const { element, fill, tap, close } = await open(mode, { updateUser });
  if (mode === Modes.ZIPCODE) {
    // The typed values are tidied before sending: "4 54-02" becomes "45402", and "19375550188"
    // loses its leading 1.
    await fill('zipcode', '4 54-02');
    await fill('contactdetails', '19375550188');
  }
  element.querySelector<HTMLInputElement>('[type=checkbox]')!.click();
  await tap(/^(Submit|Complete Profile)$/);
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  expect(updateUser.mock.calls).toEqual([[expect.objectContaining(sent), expect.anything()]]);
  // Needs its own check, because `objectContaining` accepts additional fields.
  expect(updateUser.mock.calls.flat()[0]).not.toHaveProperty('email');
});
