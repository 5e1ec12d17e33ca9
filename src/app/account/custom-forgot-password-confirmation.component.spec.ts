/*
 * Checks the form that sets a new password with a confirmation code: what it sends, where it shows
 * a refusal, and which page follows. `open` prepares the answers to the request and to a sign-in,
 * creates the component with a user name and a code, and fills in the passwords. The tests then
 * submit the form and, where a page should follow, answer the alert. Some refusals and lost
 * responses leave open whether the password was saved, so there the answer to the sign-in decides
 * what is expected.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member, offline } from '../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { WayBack } from '../../core/shell/way-back.service';
import { screenOf } from '../../core/util/screen-fixture';
import { CustomForgotPasswordConfirmationComponent } from './custom-forgot-password-confirmation.component';

const refused = (body: object) => new HttpErrorResponse({ status: 400, error: body });

async function open(answer: unknown, login?: unknown) {
  // The catch-all route accepts any URL without a real page, so that the tests can compare
  // `Router.url`.
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', children: [] }]), provideTranslateService()],
  });
  // A mock, so that the tests can check the content and the number of the requests.
  const confirmForgotPassword = vi.fn<(request: object) => unknown>(() => answer);
  const facade = facadeWith(
    { confirmForgotPassword, login },
    { ssoProvider: 'COGNITO', cognitoRedirectUri: 'https://mapleys.test/oauth' },
  );
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  // The space must not reach the platform: the first test expects "123456".
  const data = { userName: 'ann@example.com', confirmationCode: '123 456' };
  const bindings = [inputBinding('confirmationData', () => data)];
  const fixture = TestBed.createComponent(CustomForgotPasswordConfirmationComponent, { bindings });
  const screen = screenOf(fixture);
  await screen.settle();
  const { controls } = fixture.componentInstance.confirmationForm;
  controls.password.setValue('Maple1234!');
  controls.password_confirmation.setValue('Maple1234!');
  await screen.settle();
  return { ...facade, ...screen, controls, confirmForgotPassword };
}

test('sends the new password once, then opens the sign-in', async () => {
  const { tap, control, alerts, answer, confirmForgotPassword } = await open({});
  // Clicks without waiting, so that the second tap follows at once. Both together may send only
  // one request.
  control('Submit').click();
  await tap('Submit');
  const password = 'Maple1234!';
  expect(confirmForgotPassword.mock.calls).toEqual([
    [
      {
        code: '123456',
        email: 'ann@example.com',
        password,
        confirmPassword: password,
        deliveryMedium: null,
        redirectUri: 'https://mapleys.test/oauth',
      },
    ],
  ]);
  expect(alerts().map(({ title }) => title)).toEqual(['Account Information Saved Successfully']);
  answer(false);
  await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe('/account/login'));
});

test('opens no page if a kiosk is reset while it shows that the password was saved', async () => {
  const { tap, alerts, answer, settle } = await open({});
  // Leaves "/" first, so that the reset below is a real navigation.
  await TestBed.inject(Router).navigateByUrl('/account/forgot-password');
  await tap('Submit');
  await vi.waitFor(() => expect(alerts()).toHaveLength(1));
  // Starts the reset without awaiting it, so that the alert is answered while it is under way. The
  // form must not open the sign-in page after that.
  const reset = TestBed.inject(Router).navigateByUrl('/');
  answer(false);
  await reset;
  // Gives a late navigation time to happen before the URL is checked.
  await settle();
  expect(TestBed.inject(Router).url).toBe('/');
});

test.each([
  [{ error: 'Invalid verification code provided.' }, 'Incorrect confirmation code entered'],
  [{ error: { message: 'ERROR_CONFIRM_FORGOT_PASSWORD_FAILED' } }, 'Incorrect confirmation code entered'],
  [{ error: 'Attempt limit exceeded, try later.' }, 'Incorrect code entered please try again after some time'],
  [{ errors: { password: ['Too weak', 'Too short'] } }, 'Too weak. Too short'],
  [{ errors: { user: { password: 'cannot be same' } } }, 'Please try using a different password'],
])('shows a refusal at its field, and can send the form again: %#', async (body, words) => {
  // The sign-in is refused too. Otherwise "cannot be same" would count as saved, as in the test
  // with `member()` below.
  const { tap, text, alerts, confirmForgotPassword } = await open(refused(body), refused({ error: 'No.' }));
  await tap('Submit');
  await vi.waitFor(() => expect(text('.help--error')).toBe(words));
  expect(alerts()).toEqual([]);
  // A refusal must leave the form usable, so this second submit brings the calls to 2.
  await tap('Submit');
  expect(confirmForgotPassword).toHaveBeenCalledTimes(2);
});

test('shows any other refusal in an alert', async () => {
  const { tap, alerts } = await open(refused({ error: 'No.' }));
  await tap('Submit');
  await vi.waitFor(() => expect(alerts()[0]?.title).toBe('Sorry but we cannot update your account at this time'));
});

test('a sign-in shows that the password was saved, if the browser has sent the request twice', async () => {
  // The new password can equal the saved one because an earlier copy of the request has set it.
  // The sign-in that works confirms this.
  const { tap, alerts } = await open(refused({ errors: { user: { password: 'cannot be same' } } }), member());
  await tap('Submit');
  await vi.waitFor(() => expect(alerts()[0]?.title).toBe('Account Information Saved Successfully'));
});

// Each row gives the answer to the sign-in, the title of the alert and the page at the end.
test.each([
  ['was saved', member(), 'Account Information Saved Successfully', '/order/checkout'],
  [
    'was not saved',
    refused({ error: 'ERROR_INCORRECT_USERNAME_OR_PASSWORD' }),
    'Check your connection, then try again.',
    '/',
  ],
])('after a lost response, a sign-in shows that the new password %s', async (_, login, title, page) => {
  const { tap, alerts, answer } = await open(offline(), login);
  // Remembered in both cases, but opened only if the password was saved; otherwise the URL stays
  // "/".
  TestBed.inject(WayBack).remember('/order/checkout');
  await tap('Submit');
  await vi.waitFor(() => expect(alerts()[0]?.title).toBe(title));
  answer(true);
  await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe(page));
});
