/*
 * Tests the sign-up form from typing to the stored result, with a fake answer to the request and
 * fake analytics. One helper creates the form with the given answer and settings, and returns a
 * function that fills in the sample member, submits and waits for the end. The tests then compare
 * three things: the request that was sent, the state that waits for a code, and the alerts or
 * reports. Both request formats are covered, as are refusals, invalid input and formatting while
 * typing.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { passwordOf } from '../../core/account/pending-confirmation';
import { facadeWith, member, offline } from '../../core/facade/facade-fixture';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { PendingAccountConfirmation, PendingProfileVerification } from '../../core/models/credential.model';
import { Settings } from '../../core/settings/settings';
import { WayBack } from '../../core/shell/way-back.service';
import { screenOf } from '../../core/util/screen-fixture';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { CustomSignUpComponent } from './custom-sign-up.component';

/**
 * Valid input that still needs work before it is sent: the address has a capital letter, the phone
 * number is formatted, and the birthday exists only in leap years.
 */
const NOA = {
  first_name: 'Noa',
  last_name: 'New',
  email: 'Noa@example.com',
  phone: '(937) 555 0142',
  password: 'Secret#123',
  password_confirmation: 'Secret#123',
  terms_and_conditions: true,
  birthday: '02/29',
  zip: '45402',
  email_promo: true,
  push_notifications: false,
};
const pending = new PendingProfileVerification({ userId: 'u-1', deliveryMedium: 'EMAIL' });
const refused = (error: unknown) => new HttpErrorResponse({ status: 400, error });

/**
 * The given settings come last, so a test can override even the production flag.
 */
async function open(answer: unknown, settings: Settings = {}) {
  const signUpFailed = vi.fn();
  const registerMParticleUser = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      { provide: CustomAnalyticsService, useValue: { signUpFailed } },
      { provide: MParticleService, useValue: { source: 'web', registerMParticleUser, logMParticleEvent: vi.fn() } },
    ],
  });
  // The type of the mock declares the request parameter, so that the tests can read it from the
  // recorded calls.
  const createUser = vi.fn<(request: object) => unknown>(() => answer);
  const facade = facadeWith({ createUser }, { production: true, ...settings });
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  TestBed.inject(TranslateService).use('en');
  const fixture = TestBed.createComponent(CustomSignUpComponent);
  const screen = screenOf(fixture);
  const form = fixture.componentInstance.signUpForm;
  // Fields that a test passes replace those of the sample member. Input that is refused before
  // sending also passes the wait, because nothing is running then.
  const signUp = async (typed: Partial<typeof NOA> = {}) => {
    form.setValue({ ...NOA, ...typed });
    await screen.settle();
    await screen.tap('Sign Up');
    await vi.waitFor(() => expect(fixture.componentInstance.registering.isRunning()).toBe(false));
  };
  return { ...facade, screen, form, signUp, createUser, signUpFailed, registerMParticleUser };
}

test('asks a new member for the code, and stores the password unreadably until then', async () => {
  const { now, signUp, createUser, registerMParticleUser } = await open(pending);
  await signUp();
  // Submits the same form again with both choices reversed, to show that each one reaches the
  // request and the report.
  await signUp({ email_promo: false, push_notifications: true });
  const [first, second] = createUser.mock.calls.map(([request]) => request as Record<string, unknown>);
  // The request is normalized: lower case for the address, digits only for the phone, and a year
  // for the birthday. The year 1904 is a leap year, so February 29 stays a real date. The choice
  // for push notifications is sent as marketingSms.
  expect(first).toMatchObject({
    email: 'noa@example.com',
    phone: '9375550142',
    birthday: '02/29/1904',
    country: 'USA',
    emailOptIn: true,
    marketingSms: false,
    kountSessionID: expect.stringMatching(/^[\da-f]{32}$/),
  });
  expect(second).toMatchObject({ emailOptIn: false, marketingSms: true });
  // Each submission gets an ID of its own, even from the same form.
  expect(second['kountSessionID']).not.toBe(first['kountSessionID']);
  const waiting = now().pendingAccountConfirmation!;
  expect(waiting).toMatchObject({ userId: 'u-1', email: 'noa@example.com' });
  // The serialized state must not show the password, yet the next line gets it back for the
  // sign-in after the code.
  expect(JSON.stringify(waiting)).not.toContain(NOA.password);
  expect(passwordOf(waiting)).toBe(NOA.password);
  // Months count from 0 in the Date constructor, so 1 is February.
  const report = { optin_email: 'subscribed', optin_push: 'unsubscribed', dob: new Date(1904, 1, 29) };
  expect(registerMParticleUser).toHaveBeenCalledWith('noa@example.com', 'u-1', expect.objectContaining(report));
  const other = { optin_email: 'unsubscribed', optin_push: 'subscribed' };
  expect(registerMParticleUser.mock.lastCall![2]).toMatchObject(other);
});

// The server may send the reason in an object or as bare text, and both have to be understood. A
// successful response without a member counts as a failure too.
test.each([
  ['a taken address', refused({ error: 'An account with the given email already exists.' }), /An account exists/],
  ['a taken number', refused('Account already exists with phone number.'), /unable to.+with phone number/],
  ['a suspected fraud', refused({ error: 'Error: Account rejected.' }), /Access denied/],
  ['anything else', refused({ error: 'Teapot' }), /check your information/],
  ['a response without a member', {}, /check your information/],
  ['no connection', offline(), /Check your connection/],
])('shows the reason for a failure, and keeps the input: %s', async (_, answer, text) => {
  const { alerts, now, form, signUp, signUpFailed } = await open(answer);
  await signUp();
  expect(alerts().at(-1)!.description![0]).toMatch(text);
  // Analytics must receive the same reason that the guest reads in the alert.
  expect(signUpFailed).toHaveBeenCalledWith(expect.stringMatching(text), 'Submit Form');
  expect(now().pendingAccountConfirmation).toBeNull();
  // The values are normalized for the request only, so the form still holds the address and phone
  // number as they were typed.
  expect(form.getRawValue()).toEqual(NOA);
});

test('asks for the code again if an unconfirmed member signs up again', async () => {
  const user = { sub: 'u-1', email: 'noa@example.com', deliveryMedium: 'EMAIL', codeDestination: 'n***' };
  // This refusal names the existing user, which is enough to ask for the code instead of showing
  // an error.
  const { alerts, now, signUp } = await open(refused({ context: { user } }));
  await signUp();
  expect(alerts()).toEqual([]);
  expect(now().pendingAccountConfirmation).toMatchObject({ userId: 'u-1', email: 'noa@example.com' });
  expect(passwordOf(now().pendingAccountConfirmation!)).toBe(NOA.password);
});

test('a member without a code returns to the previous page', async () => {
  const { now, signUp } = await open(member());
  TestBed.inject(WayBack).remember('/order/my-bag');
  await signUp();
  // The navigation may end after the registration does, so the address is polled.
  await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe('/order/my-bag'));
  expect(now().authentication?.email).toBe('ann@example.com');
  // Undefined is expected here, whereas a failed sign-up leaves null, so the two matchers can't be
  // swapped.
  expect(now().pendingAccountConfirmation).toBeUndefined();
});

test('uses the older platform’s format', async () => {
  // The answer holds no user name, so the one expected below can only come from the typed address.
  const answer = new PendingAccountConfirmation({ sub: 'u-1', confirmationCodeDestination: 'n***' });
  const { now, signUp, createUser } = await open(answer, { supportsAPIv5: false });
  await signUp({ birthday: '' });
  // This format nests the member's data under its own field names and keeps the two opt-in choices
  // outside. An empty birthday is sent as null, not as empty text.
  const user = { email: 'noa@example.com', phone_number: '9375550142', birthdate: null };
  expect(createUser.mock.lastCall![0]).toMatchObject({ user, optin: true, marketingsms: false });
  const waiting = now().pendingAccountConfirmation!;
  expect(waiting).toMatchObject({ sub: 'u-1', username: 'noa@example.com', confirmationCodeDestination: 'n***' });
  expect(passwordOf(waiting)).toBe(NOA.password);
});

test('sends nothing if a field is wrong, and reports the field’s name, but not its value', async () => {
  const { screen, form, signUp, createUser, signUpFailed } = await open(pending);
  // Each value breaks one rule: four digits instead of five, a thirteenth month, a different
  // repetition and terms that aren't accepted.
  const wrong = { zip: '4540', birthday: '13/01', password_confirmation: 'Secret', terms_and_conditions: false };
  await signUp(wrong);
  expect(createUser).not.toHaveBeenCalled();
  // The names are expected in alphabetical order, which differs from the order of the messages on
  // the page below.
  const names = 'birthday, password_confirmation, terms_and_conditions, zip';
  expect(signUpFailed).toHaveBeenCalledWith(`Invalid fields: ${names}`, 'Submit Form');
  expect(screen.text()).toMatch(/5 digit ZIP.+do not match.+Invalid format.+must accept the terms/);
  // The address is well formed, but its ending is a likely typing error. Only the message about
  // the domain may appear, not the one about the format as well.
  form.setValue({ ...NOA, email: 'noa@example.comm' });
  await screen.settle();
  expect(screen.text()).toContain('Email domain is invalid');
  expect(screen.text()).not.toContain('Email must be valid');
});

test('formats numbers while they are typed', async () => {
  const { screen, form } = await open(pending);
  const type = (name: 'zip' | 'phone' | 'birthday', text: string) => {
    const field = screen.element.querySelector<HTMLInputElement>(`[formControlName=${name}]`)!;
    field.value = text;
    // Setting the value by script triggers no event, so the form and the formatting would not
    // notice it without this.
    field.dispatchEvent(new Event('input'));
    return form.controls[name].value;
  };
  await screen.settle();
  // The letter and the dash are dropped, and the four digits that remain are kept.
  expect(type('zip', '4a5-40')).toBe('4540');
  expect(type('phone', '9375550142')).toBe('(937) 555 0142');
  // The slash is added as soon as the month has two digits.
  expect(type('birthday', '07')).toBe('07/');
});

test('only a loyalty program requires the zip code', async () => {
  const { form, signUp, createUser } = await open(pending, { loyaltyProvider: 'NONE' });
  // An empty zip code must neither make the form invalid nor hold back the request when there is
  // no loyalty program.
  await signUp({ zip: '' });
  expect([form.valid, createUser.mock.calls.length]).toEqual([true, 1]);
});
