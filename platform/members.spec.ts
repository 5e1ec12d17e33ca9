/*
 * Runs the account and loyalty features through HTTP-like requests, from signing in and confirming
 * an account to earning, spending and refunding points. The requests go through the shared
 * fixture, which sends `session.token` unless a test passes another bearer. Time passes only
 * through `clock.add`, in seconds, so expiry is tested without waiting. Access tokens last 180
 * seconds on this clock, which is why tests that move it further sign in again before they read
 * anything. The loyalty tests rely on the sample member's 420 points.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';

import { clock } from './ground/clock';
import { ask, basketWith, bearer, send, session, signIn } from './server-fixture';

const balance = async () => (await ask('/punchh/api2/mobile/users/balance')).body;
/**
 * Asks the server anew on each call, so the result reflects refunds that have become due. It needs
 * a valid token in `session`.
 */
const points = async () => (await balance()).account_balance.redeemable_points;

describe('signing in', () => {
  test('gives a token for three minutes. After a refresh, the old tokens soon expire', async () => {
    const { refreshToken } = (await signIn()).body.authToken;
    const old = session.token;
    expect((await ask('/profiles')).body.authToken).toMatchObject({ token: old, refreshToken });

    clock.add(170);
    // Later calls without a bearer use the new token, because the fixture reads it from `session`.
    session.token = (await send('POST', '/profiles/refresh', {}, bearer(refreshToken))).body.token;
    expect((await ask('/profiles', bearer(old))).status).toBe(200);
    // Now 201 seconds have passed since the sign-in, beyond the 180 of the first token, while the
    // new token is just 31 seconds old.
    clock.add(31);
    expect((await ask('/profiles', bearer(old))).status).toBe(401);
    expect((await send('POST', '/profiles/refresh', {}, bearer(refreshToken))).status).toBe(401);
    expect((await ask('/profiles')).status).toBe(200);

    await send('DELETE', '/profiles/logout', {});
    expect((await ask('/profiles')).status).toBe(401);
  });

  test('refuses a wrong password, and after five every password for a minute', async () => {
    const wrong = await signIn('ann@example.com', 'guess');
    expect(wrong).toMatchObject({ status: 400, body: { error: 'ERROR_INCORRECT_USERNAME_OR_PASSWORD' } });
    // Four more make five wrong tries in a row. The next call has the right password and is
    // refused all the same.
    for (let tries = 0; tries < 4; tries++) await signIn('ann@example.com', 'guess');
    expect((await signIn()).body.error).toContain('Attempt limit exceeded');
    clock.add(61);
    expect((await signIn()).status).toBe(200);
  });

  test('needs a code for a new member, who keeps the basket', async () => {
    const basket = (await send('POST', '/olo/baskets/create', { vendorid: 101 })).body;
    const person = {
      email: 'Eve@example.com',
      password: 'Secret99!',
      firstName: 'Eve',
      lastName: 'Fall',
      phone: '(937) 555 0111',
    };
    await send('POST', '/profiles', { ...person, basketId: basket.id, termsAndConditions: true });
    // The password is right, but the account has no confirmed code yet. The basket stays open to
    // the guest until then, as the next request shows.
    expect((await signIn(person.email, person.password)).body.error).toBe('ERROR_USER_IS_NOT_CONFIRMED');
    expect((await ask(`/olo/baskets/${basket.id}`)).status).toBe(200);
    expect((await send('POST', '/profiles/verify', { ...person, code: '000000' })).body.error).toContain('Invalid');

    const { body } = await send('POST', '/profiles/verify', { ...person, code: '123456' });
    expect(body.profiles.punchh).toMatchObject({ firstName: 'Eve', phone: '9375550111' });
    // The basket has passed to the new member, so a request without the member's token gets error
    // 101. With the token set, the same request succeeds.
    expect((await ask(`/olo/baskets/${basket.id}`)).body.num).toBe(101);
    session.token = body.authToken.token;
    expect((await ask(`/olo/baskets/${basket.id}`)).status).toBe(200);
    expect((await ask('/punchh/api2/mobile/offers')).body.rewards).toHaveLength(1);
  });

  test('gives the basket of a sign-in to the member who must confirm the account first', async () => {
    const person = { email: 'unconfirmed@example.com', password: 'Demo1234!' };
    const basket = (await send('POST', '/olo/baskets/create', { vendorid: 101 })).body;
    // Here the basket comes with the sign-in, not with the registration. The account isn't
    // confirmed, so the basket has to wait for the code in the next request.
    await send('POST', '/profiles/login', { ...person, basketId: basket.id });
    await send('POST', '/profiles/verify', { ...person, code: '123456' });
    expect((await ask(`/olo/baskets/${basket.id}`)).body.num).toBe(101);
  });
});

test('the link for a new password opens the site that requested it', async () => {
  // The link is written to the console instead of being mailed. The spy catches it and keeps it
  // out of the test output.
  const letters = vi.spyOn(console, 'log').mockReturnValue();
  // The `origin` header decides the start of the link. The capital in the address is there to show
  // that the link has it in lower case.
  await send('POST', '/profiles/resetpassword', { email: 'Ann@example.com' }, { origin: 'http://localhost:4200' });
  expect(letters).toHaveBeenLastCalledWith(
    'http://localhost:4200/account/forgot-password?email=ann%40example.com&code=123456',
  );
  letters.mockRestore();
});

describe('points', () => {
  beforeEach(() => signIn());

  test('pay for a code once, and are refunded if it is not used', async () => {
    expect(await points()).toBe(420);
    // Reward 303 costs 300 points. Two purchases give two different codes but leave 420 - 300 =
    // 120 points, so the second isn't charged again.
    const buy = () => send('POST', '/punchh/reward', { redeemable_id: 303 });
    const first = (await buy()).body.redemption_tracking_code;
    const second = (await buy()).body.redemption_tracking_code;
    expect(second).not.toBe(first);
    expect(await points()).toBe(120);
    expect((await send('POST', '/punchh/reward', { redeemable_id: 304 })).status).toBe(422);

    // After 125 seconds the points are still held, and after 245 they are back. The token has
    // expired by then, hence the new sign-in.
    clock.add(125);
    expect(await points()).toBe(120);
    clock.add(120);
    await signIn();
    // Comes before `points()` on purpose: the list of rewards must count the refunded points by
    // itself, without a request for the balance first.
    const { rewards } = (await ask('/olo/users/qualifyingrewards?vendorid=101')).body;
    expect(rewards).toContainEqual(expect.objectContaining({ reference: '303' }));
    expect(await points()).toBe(420);
  });

  test('are not refunded once the till has taken the code', async () => {
    const { redemption_tracking_code: code } = (await send('POST', '/punchh/reward', { redeemable_id: 303 })).body;
    expect((await ask(`/demo/till?code=${code}`)).status).toBe(200);
    expect((await ask(`/demo/till?code=${code}`)).status).toBe(422);
    // Far beyond the 245 seconds after which an unused code is refunded, yet the balance stays at
    // 120.
    clock.add(600);
    await signIn();
    expect(await points()).toBe(120);
  });

  test('are credited once for each receipt', async () => {
    const hand = () => send('POST', '/punchh/api2/mobile/checkins/barcode', { bar_code: '1234567890125' });
    expect((await hand()).body.points_earned).toBe(125);
    expect((await hand()).body.errors.base).toEqual(['This receipt was already used.']);
    // 420 + 125, so the refused second try added nothing.
    expect(await points()).toBe(545);
    const [event] = (await ask('/punchh/api2/mobile/users/account_history')).body;
    expect(event.description).toBe('Earned 125 Zivar for spending $12.50 at Main Street');
  });

  test('are used by an order, and refunded when it is cancelled', async () => {
    const path = await basketWith(101, { productid: 1_011_502, quantity: 4, choices: [] });
    const applied = await send('PUT', `${path}/loyaltyrewards/byref`, { membershipid: 1, references: ['302'] });
    expect(applied.body).toMatchObject({ subtotal: 13.96, discount: 3 });
    const payment = { billingaccounts: [{ billingmethod: 'cash', amount: applied.body.total }] };
    const order = (await send('POST', `${path}/submit`, payment)).body;
    // Reward 302 costs 150 points: 420 - 150 = 270. The points earned by this order are still
    // pending and don't count yet.
    expect(await points()).toBe(270);
    const pending = (await ask('/punchh/api2/mobile/users/account_history')).body[0];
    // Points are earned on the amount after the discount, at ten per dollar and rounded down:
    // 13.96 - 3 = 10.96 gives 109.
    expect(pending).toMatchObject({ event_type: 'Pending', event_value: '+109 Zivar' });

    await send('POST', `/olo/orders/${order.id}/cancel`, {});
    expect(await points()).toBe(420);
  });

  test('that were spent elsewhere no longer pay for the reward in a basket', async () => {
    const path = await basketWith(101, { productid: 1_011_502, quantity: 4, choices: [] });
    const applied = await send('PUT', `${path}/loyaltyrewards/byref`, { membershipid: 1, references: ['303'] });
    // Applying reward 303 to the basket has not taken its points, so this purchase succeeds and
    // leaves 120, too few for the 300 that the basket's reward needs.
    await send('POST', '/punchh/reward', { redeemable_id: 304 });
    const payment = { billingaccounts: [{ billingmethod: 'cash', amount: applied.body.total }] };
    // Both steps must notice the missing points, since `submit` can't rely on an earlier
    // `validate`. `as const` keeps each pair a tuple, so that `step` and `body` have their own
    // types.
    for (const [step, body] of [['validate', {}] as const, ['submit', payment] as const]) {
      expect((await send('POST', `${path}/${step}`, body)).body).toMatchObject({ num: 216 });
    }
    expect(await points()).toBe(120);
  });
});

test('sample codes start to expire when the member first loads them', async () => {
  // Ten minutes pass before the first load. If the sample code's time ran from the start, it would
  // be gone at the first check.
  clock.add(600);
  await signIn();
  expect((await balance()).active_redemptions).toHaveLength(1);
  clock.add(121);
  expect((await balance()).active_redemptions).toEqual([]);
});

test('an empty basket accepts a percentage off, but no fixed amount', async () => {
  await signIn();
  const path = await basketWith(101);
  const apply = (reference: string) =>
    send('PUT', `${path}/loyaltyrewards/byref`, { membershipid: 1, references: [reference] });
  // A refused reward must leave the basket usable, because the next call applies another one to
  // the same basket. A percentage of an empty basket is 0, so that reward is accepted with a
  // discount of 0.
  expect((await apply('offer-511')).body).toMatchObject({ num: 208 });
  expect((await apply('offer-510')).body).toMatchObject({
    discount: 0,
    appliedrewards: [{ reference: 'offer-510' }],
  });
});
