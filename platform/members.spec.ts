import { afterEach, beforeEach, describe, expect, test } from 'vitest';

import { clock } from './ground/clock';
import { buildServer } from './server';

type Server = ReturnType<typeof buildServer>;
let server: Server;
let token = '';

/** Sends a request and gives status and body. */
async function ask(method: 'GET' | 'POST' | 'PUT' | 'DELETE', url: string, payload?: object, bearer = token) {
  const headers = bearer ? { authorization: `Bearer ${bearer}` } : {};
  const answer = await server.inject({ method, url, payload, headers });
  return { status: answer.statusCode, body: answer.json() };
}
const api = (method: Parameters<typeof ask>[0], path: string, payload?: object, bearer?: string) =>
  ask(method, `/api${path}`, payload, bearer);

const signIn = async (email: string, password = 'Demo1234!') => {
  const { status, body } = await api('POST', '/profiles/login', { email, password }, '');
  token = body.authToken?.token ?? '';
  return { status, body };
};
const points = async () =>
  (await api('GET', '/punchh/api2/mobile/users/balance')).body.account_balance.redeemable_points;

beforeEach(() => {
  server = buildServer();
  token = '';
});
afterEach(async () => {
  clock.reset();
  await server.close();
});

describe('signing in', () => {
  test('lasts for three minutes, and longer with a refresh token that works once', async () => {
    const { refreshToken } = (await signIn('ann@example.com')).body.authToken;
    const old = token;
    expect((await api('GET', '/profiles')).body.authToken).toMatchObject({ token, refreshToken });

    clock.add(170);
    token = (await api('POST', '/profiles/refresh', {}, refreshToken)).body.token;
    expect((await api('GET', '/profiles', undefined, old)).status).toBe(200);
    clock.add(31);
    expect((await api('GET', '/profiles', undefined, old)).status).toBe(401);
    expect((await api('POST', '/profiles/refresh', {}, refreshToken)).status).toBe(401);
    expect((await api('GET', '/profiles')).status).toBe(200);

    await api('DELETE', '/profiles/logout', {});
    expect((await api('GET', '/profiles')).status).toBe(401);
  });

  test('refuses a wrong password, and looks at none for a minute after five', async () => {
    const wrong = await signIn('ann@example.com', 'guess');
    expect(wrong).toMatchObject({ status: 400, body: { error: 'ERROR_INCORRECT_USERNAME_OR_PASSWORD' } });
    for (let tries = 0; tries < 4; tries++) await signIn('ann@example.com', 'guess');
    expect((await signIn('ann@example.com')).body.error).toContain('Attempt limit exceeded');
    clock.add(61);
    expect((await signIn('ann@example.com')).status).toBe(200);
  });

  test('starts for a new member with the code, and brings the guest their bag', async () => {
    const basket = (await api('POST', '/olo/baskets/create', { vendorid: 101 })).body;
    const person = {
      email: 'Eve@example.com',
      password: 'Secret99!',
      firstName: 'Eve',
      lastName: 'Fall',
      phone: '(937) 555 0111',
    };
    await api('POST', '/profiles', { ...person, basketId: basket.id, termsAndConditions: true });
    expect((await signIn(person.email, person.password)).body.error).toBe('ERROR_USER_IS_NOT_CONFIRMED');
    expect((await api('GET', `/olo/baskets/${basket.id}`)).status).toBe(200);
    expect((await api('POST', '/profiles/verify', { ...person, code: '000000' })).body.error).toContain('Invalid');

    const { body } = await api('POST', '/profiles/verify', { ...person, code: '123456' });
    expect(body.profiles.punchh).toMatchObject({ firstName: 'Eve', phone: '9375550111' });
    expect((await api('GET', `/olo/baskets/${basket.id}`)).body.num).toBe(101);
    token = body.authToken.token;
    expect((await api('GET', `/olo/baskets/${basket.id}`)).status).toBe(200);
    expect((await api('GET', '/punchh/api2/mobile/offers')).body.rewards).toHaveLength(1);
  });
});

describe('points', () => {
  beforeEach(() => signIn('ann@example.com'));

  test('pay for a code once, and come back when nobody uses it', async () => {
    expect(await points()).toBe(420);
    const buy = () => api('POST', '/punchh/reward', { redeemable_id: 303 });
    const first = (await buy()).body.redemption_tracking_code;
    const second = (await buy()).body.redemption_tracking_code;
    expect(second).not.toBe(first);
    expect(await points()).toBe(120);
    expect((await api('POST', '/punchh/reward', { redeemable_id: 304 })).status).toBe(422);

    clock.add(125);
    expect(await points()).toBe(120);
    clock.add(120);
    await signIn('ann@example.com');
    expect(await points()).toBe(420);
  });

  test('are gone when the till takes the code', async () => {
    const { redemption_tracking_code: code } = (await api('POST', '/punchh/reward', { redeemable_id: 303 })).body;
    expect((await ask('GET', `/demo/till?code=${code}`)).status).toBe(200);
    expect((await ask('GET', `/demo/till?code=${code}`)).status).toBe(422);
    clock.add(600);
    await signIn('ann@example.com');
    expect(await points()).toBe(120);
  });

  test('come from receipts, once each', async () => {
    const hand = () => api('POST', '/punchh/api2/mobile/checkins/barcode', { bar_code: '1234567890125' });
    expect((await hand()).body.points_earned).toBe(125);
    expect((await hand()).body.errors.base).toEqual(['This receipt was already used.']);
    expect(await points()).toBe(545);
    const [event] = (await api('GET', '/punchh/api2/mobile/users/account_history')).body;
    expect(event.description).toBe('Earned 125 Zivar for spending $12.50 at Main Street');
  });

  test('go with an order and return when it is cancelled', async () => {
    const basket = (await api('POST', '/olo/baskets/create', { vendorid: 101 })).body;
    const path = `/olo/baskets/${basket.id}`;
    const line = { productid: 1_011_502, quantity: 4, choices: [] };
    await api('POST', `${path}/products/batch`, { products: [line] });
    const applied = await api('PUT', `${path}/loyaltyrewards/byref`, { membershipid: 1, references: ['302'] });
    expect(applied.body).toMatchObject({ subtotal: 13.96, discount: 3 });
    const payment = { billingaccounts: [{ billingmethod: 'cash', amount: applied.body.total }] };
    const order = (await api('POST', `/olo${path.slice(4)}/submit`, payment)).body;
    expect(await points()).toBe(270);
    const pending = (await api('GET', '/punchh/api2/mobile/users/account_history')).body[0];
    expect(pending).toMatchObject({ event_type: 'Pending', event_value: '+109 Zivar' });

    await api('POST', `/olo/orders/${order.id}/cancel`, {});
    expect(await points()).toBe(420);
  });
});
