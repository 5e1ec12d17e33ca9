/*
 * Tests the sign-in form through its rendered page, with a fake login answer and fake analytics. A
 * shared helper sets up the services and opens the login URL, then hands back a function that
 * creates the form, so that one test can create several forms over the same stored state. The
 * cases cover the message for each failure, an unconfirmed account, the page opened after a
 * success and how long the e-mail address is remembered.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { passwordOf } from '../../core/account/pending-confirmation';
import { facadeWith, member, offline } from '../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { WayBack } from '../../core/shell/way-back.service';
import { screenOf } from '../../core/util/screen-fixture';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { CustomSignInComponent } from './custom-sign-in.component';

/**
 * Both mocks live as long as the file, so their calls add up across tests unless they are cleared.
 */
const loginFailed = vi.fn();
const loginMParticleUser = vi.fn(async () => 'mp-1');

async function open(answer: unknown) {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      { provide: CustomAnalyticsService, useValue: { loginFailed } },
      { provide: MParticleService, useValue: { loginMParticleUser, logMParticleEvent: vi.fn() } },
    ],
  });
  // Each login in a test gets the same answer, whatever was typed.
  const login = vi.fn(() => answer);
  const { now } = facadeWith({ login }, { ssoProvider: 'COGNITO', production: true });
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  const router = TestBed.inject(Router);
  // The wildcard route accepts any address, so a test can check where the form navigates without
  // real pages.
  await router.navigateByUrl('/account/login');
  const form = () => {
    const fixture = TestBed.createComponent(CustomSignInComponent);
    const screen = screenOf(fixture);
    const controls = fixture.componentInstance.signInForm;
    const signIn = async (rememberMe = false) => {
      controls.setValue({ email: 'Ann@example.com', password: 'Demo1234!', rememberMe });
      await screen.settle();
      await screen.tap('LogIn');
      // The tap doesn't wait for the sign-in to finish, so the expectations have to wait for the
      // running state to end.
      await vi.waitFor(() => expect(fixture.componentInstance.signingIn.isRunning()).toBe(false));
      await screen.settle();
    };
    return { ...screen, controls, signIn };
  };
  return { now, router, login, form };
}

/**
 * Further properties are placed beside the error in the response body, for example the context of
 * an unconfirmed account.
 */
const refused = (error: string, more = {}) => new HttpErrorResponse({ status: 400, error: { error, ...more } });

// The last column is the expected number of analytics reports. A lost connection counts 0, because
// nobody refused the login.
test.each([
  ['a wrong password', refused('ERROR_INCORRECT_USERNAME_OR_PASSWORD'), /don't match/, 1],
  ['too many attempts', refused('Attempt limit exceeded, try later.'), /Too many failed attempts/, 1],
  ['a locked account', refused('ERROR_ACCOUNT_LOCKED'), /trouble logging you in/, 1],
  ['no connection', offline(), /trouble logging you in/, 0],
  ['a response without a token', {}, /trouble logging you in/, 1],
])('shows the reason for a failure: %s', async (_, answer, text, reports) => {
  // Without this, the count would include the reports of the earlier rows.
  loginFailed.mockClear();
  const { router, form } = await open(answer);
  const { signIn, text: read } = form();
  await signIn();
  expect(read('[role=alert]')).toMatch(text);
  expect(router.url).toBe('/account/login');
  expect(loginFailed).toHaveBeenCalledTimes(reports);
});

test('requests the code of an unconfirmed account, and shows no error', async () => {
  const context = { sub: 'u-1', email: 'ann@example.com', deliveryMedium: 'EMAIL' };
  const { now, form } = await open(refused('ERROR_USER_IS_NOT_CONFIRMED', { context }));
  const { signIn, text } = form();
  await signIn();
  expect(text('[role=alert]')).toBe('');
  expect(now().pendingAccountConfirmation).toMatchObject({ userId: 'u-1', email: 'ann@example.com' });
  // The typed password is kept with the pending confirmation and can be read back from it.
  expect(passwordOf(now().pendingAccountConfirmation!)).toBe('Demo1234!');
});

// A remembered page is opened again, but the root isn't a useful target, so the start page
// replaces it.
test.each([
  ['/order/checkout', '/order/checkout'],
  ['/', '/location'],
])('a sign-in after %s opens %s', async (last, place) => {
  const { now, router, form } = await open(member());
  TestBed.inject(WayBack).remember(last);
  const { signIn, controls } = form();
  await signIn();
  expect(router.url).toBe(place);
  expect(controls.value).toMatchObject({ email: '', password: null });
  expect(now().authentication?.email).toBe('ann@example.com');
  expect(loginMParticleUser).toHaveBeenCalledWith('ann@example.com');
});

test('stores the e-mail address only on request, until the end of the month', async () => {
  // Only the date is faked, because waiting for the sign-in needs real timers. Months count from
  // 0, so this is December 2, 2026.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 2) });
  const { now, form } = await open(member());
  await form().signIn();
  // This second form is created after a sign-in without the checkbox, so it has no address to fill
  // in.
  expect(form().controls.value.email).toBe('');
  await form().signIn(true);
  expect(now().riddleInTheDark).not.toContain('example');
  // A remembered address returns as it was typed, but the password and the checkbox start empty
  // again.
  expect(form().controls.value).toEqual({ email: 'Ann@example.com', password: '', rememberMe: false });
  vi.setSystemTime(new Date(2027, 0, 1));
  // On January 1 the month is over. Creating a form then leaves the address out and also deletes
  // the stored value, as the next line checks.
  expect(form().controls.value.email).toBe('');
  expect(now().riddleInTheDark).toBeNull();
  vi.useRealTimers();
});
