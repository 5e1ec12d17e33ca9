/*
 * Tests the platform from the outside: each test builds a basket with requests, changes it, and
 * compares the answers with exact sums, statuses and refusal numbers. The helpers below read the
 * menu first, so that a line has the choices the server demands. They depend on the server, clock
 * and session that the fixture renews, so no basket, order or clock change passes from one test to
 * the next. Within a test the order of the requests matters, because each one continues from the
 * state that the last one left.
 */
import { describe, expect, test } from 'vitest';

import { clock } from './ground/clock';
import { cents } from './ground/money';
import type { OptionGroup } from './ground/records';
import { ask, basketWith, listen, send } from './server-fixture';

/**
 * Restaurant 101 followed by 1201. The same burger is 1051201 at restaurant 105, as the transfer
 * test expects.
 */
const BURGER = 1011201;
/**
 * The beginning of a name, which is enough for productNamed.
 */
const PANCAKES = 'Pancake';

/** The choices of a guest who changes nothing: the defaults, or the first option of a mandatory group. */
const untouched = (groups: OptionGroup[]): { choiceid: number; quantity: number }[] =>
  groups.flatMap(({ options, mandatory }) => {
    // Defaults win over the first option, even in a mandatory group. An optional group without
    // defaults adds nothing.
    const chosen = options.filter(({ isdefault }) => isdefault);
    const taken = chosen.length || !mandatory ? chosen : options.slice(0, 1);
    // The result is one flat list, in which an option comes directly before the choices from its
    // own modifier groups. Groups below an option that isn't taken are skipped.
    return taken.flatMap(({ id, modifiers }) => [{ choiceid: id, quantity: 1 }, ...untouched(modifiers)]);
  });

/**
 * The choices come from the server's own option groups, so the line is accepted unless a test
 * spoils it on purpose.
 */
async function lineFor(productid: number, quantity = 1) {
  const { body } = await ask(`/olo/products/${productid}/modifiers`);
  return { productid, quantity, choices: untouched(body.optiongroups) };
}

/**
 * Takes the first match in menu order. Without a match, reading the id throws and the test stops
 * here.
 */
async function productNamed(store: number, name: string) {
  const { body } = await ask(`/olo/restaurants/${store}/menu`);
  const products = body.categories.flatMap((category: { products: unknown[] }) => category.products);
  return products.find((product: { name: string }) => product.name.startsWith(name)).id as number;
}

/**
 * The default day is that of the fixture's clock, which stands at noon, so at(9) is three hours
 * ago and at(18) is six hours ahead.
 */
const at = (hour: number, day = 21) => ({ year: 2026, month: 12, day, hour, minute: 0 });

const cash = (amount: number) => ({ billingaccounts: [{ billingmethod: 'cash', amount }] });
/**
 * The tests choose the outcome of a payment with the number and the amount, so the other fields
 * stay fixed.
 */
const card = (cardnumber: string, amount: number) => ({
  billingaccounts: [
    { billingmethod: 'creditcard', cardnumber, cvv: '123', expiryyear: '2029', expirymonth: '1', amount },
  ],
});

describe('basket sums', () => {
  test('add up paid options, a coupon, tax, a tip and the delivery charge', async () => {
    const line = await lineFor(BURGER, 2);
    const { body: product } = await ask(`/olo/products/${BURGER}/modifiers`);
    const extras = product.optiongroups.find(({ description }: OptionGroup) => description === 'Extras');
    const avocado = extras.options.find(({ name }: { name: string }) => name === 'Avocado');
    // The avocado is added to the untouched choices instead of replacing them, because a burger
    // without its mandatory choices is refused.
    const path = await basketWith(101, {
      ...line,
      choices: [...line.choices, { choiceid: avocado.id, quantity: 1 }],
    });

    // Each change answers with the whole basket, but just the last answer is checked. It must
    // still contain the coupon and the tip.
    await send('PUT', `${path}/coupon`, { couponcode: 'save5' });
    await send('PUT', `${path}/tip`, { amount: 2 });
    const address = { streetaddress: '12 Oak Ave', city: 'Dayton', zipcode: '45402' };
    const { body } = await send('PUT', `${path}/dispatchaddress`, address);

    // (6.49 + 1.50) × 2 = 15.98; tax 7.5 % of 10.98; the delivery service charges 4.99.
    expect(body).toMatchObject({ subtotal: 15.98, discount: 5, salestax: 0.82, tip: 2, customerhandoffcharge: 4.99 });
    // 15.98 − 5 + 0.82 + 2 + 4.99 = 18.79. The tip and the delivery charge are not taxed.
    expect(body.total).toBe(18.79);
    // The address was sent without a state, so the platform has to add it.
    expect(body.deliveryaddress.state).toBe('OH');
    // In the menu, two toppings follow.
    expect(body.products[0].choices.at(-3)).toMatchObject({ choiceid: avocado.id, name: 'Avocado', price: 1.5 });
  });

  test('are rounded half a cent up despite floating-point errors', () => {
    // The exact products are 2.055, 2.175 and 2.265. As binary fractions such values can lie just
    // below the half cent, where plain rounding would lose a cent.
    expect([27.4, 29, 30.2].map((subtotal) => cents(subtotal * 0.075))).toEqual([2.06, 2.18, 2.27]);
  });

  test('contain the bag fee, and the delivery fee only for delivery', async () => {
    const { body } = await ask(await basketWith(105, await lineFor(1051201)));
    expect(body.fees).toMatchObject([{ description: 'Bag fee', amount: 0.1 }]);

    const path = await basketWith(101, await lineFor(BURGER));
    // The same basket changes to delivery and back, which shows that the fee is also taken away
    // again.
    const delivered = await send('PUT', `${path}/deliverymode`, { deliverymode: 'delivery' });
    const fetched = await send('PUT', `${path}/deliverymode`, { deliverymode: 'pickup' });
    // The totals differ by the fee alone, so the fee is not taxed. The comparison is approximate
    // because the sum is made in floating point.
    expect(delivered.body.total).toBeCloseTo(fetched.body.total + delivered.body.totalfees);
    expect([delivered.body.totalfees, fetched.body.totalfees]).toEqual([2.99, 0]);
  });
});

describe('refusals', () => {
  test('a refused line is reported beside the unchanged basket', async () => {
    const path = await basketWith(101, await lineFor(BURGER));
    // Each entry is a bad line with a part of its message: an unknown option, a missing mandatory
    // choice, too large a quantity, and a product of restaurant 102.
    const refused = [
      [{ productid: BURGER, quantity: 1, choices: [{ choiceid: 99, quantity: 1 }] }, 'no such option'],
      [{ productid: BURGER, quantity: 1, choices: [] }, 'Please make a selection for'],
      [{ ...(await lineFor(BURGER)), quantity: 500 }, 'Choose 1 to 20'],
      [{ productid: 1021201, quantity: 1, choices: [] }, 'not sold at this restaurant'],
    ] as const;
    for (const [line, message] of refused) {
      // A good line goes with each bad one. It must not be added either, so the basket keeps the
      // one line it began with.
      const { status, body } = await send('POST', `${path}/products/batch`, {
        products: [await lineFor(BURGER), line],
      });
      // The request itself succeeds with 200; the refusal is found in the errors of its body.
      expect([status, body.basket.products.length]).toEqual([200, 1]);
      expect(body.errors).toEqual([{ message: expect.stringContaining(message) }]);
    }
  });

  // The columns are title, restaurant, product, method, last part of the path, body and expected
  // refusal number. The test's name shows just the title.
  test.each([
    ['a time that has passed', 101, 'Maple Classic', 'PUT', 'timewanted', at(9), 206],
    ['a time too far ahead', 101, 'Maple Classic', 'PUT', 'timewanted', at(9, 30), 206],
    ['breakfast in the evening', 101, PANCAKES, 'PUT', 'timewanted', at(18), 212],
    ['breakfast at noon', 101, PANCAKES, 'POST', 'validate', {}, 212],
    ['a closed restaurant', 103, 'Maple Classic', 'POST', 'validate', {}, 218],
    ['a restaurant without online orders', 104, 'Maple Classic', 'POST', 'validate', {}, 218],
    ['an expired coupon', 101, 'Maple Classic', 'PUT', 'coupon', { couponcode: 'OLD' }, 201],
    ['a coupon of another state', 113, 'Maple Classic', 'PUT', 'coupon', { couponcode: 'HALF' }, 221],
    ['a hand-off that is not offered', 104, 'Maple Classic', 'PUT', 'deliverymode', { deliverymode: 'dinein' }, 202],
    [
      'a street without delivery',
      101,
      'Maple Classic',
      'PUT',
      'deliveryaddress',
      { streetaddress: '1 Nowhere Ln', zipcode: '45402' },
      202,
    ],
    ['a move away from the Test Kitchen', 114, 'Homebody', 'POST', 'transfer', { vendorid: 101 }, 202],
    ['a full kitchen', 114, 'Error 210', 'POST', 'validate', {}, 210],
  ] as const)('%s', async (_what, store, product, method, path, body, num) => {
    // Products are found by name because their ids differ between restaurants. basketWith has
    // already checked that the line was accepted, so the refusal comes from the request under
    // test. Breakfast, for example, can be put in a basket at noon and fails at validation.
    const basket = await basketWith(store, await lineFor(await productNamed(store, product)));
    const answer = await send(method, `${basket}/${path}`, body);
    expect(answer.status).toBe(400);
    // The number and the message must appear twice, at the top level and inside error, with the
    // same values.
    expect(answer.body).toMatchObject({ num, error: { num, message: answer.body.message } });
  });

  // The same basket is refused with 210 in the table above, where it is validated for noon. Here
  // just the time differs.
  test('a full kitchen accepts the order at another time', async () => {
    const path = await basketWith(114, await lineFor(await productNamed(114, 'Error 210')));
    await send('PUT', `${path}/timewanted`, at(18));
    expect((await send('POST', `${path}/validate`, {})).status).toBe(200);
  });
});

test('a basket moves to another restaurant without the items that it does not sell', async () => {
  const pancakes = await productNamed(101, PANCAKES);
  const path = await basketWith(101, await lineFor(BURGER), await lineFor(pancakes));
  const { body } = await send('POST', `${path}/transfer`, { vendorid: 105 });
  expect(body.itemsnottransferred).toEqual([expect.stringContaining(PANCAKES)]);
  expect(body.basket).toMatchObject({ vendorid: 105, products: [{ productid: 1051201 }] });
  // The burger must bring its choices along, not arrive as a bare product.
  expect(body.basket.products[0].choices.length).toBeGreaterThan(2);
});

describe('submitting', () => {
  test('makes one order and closes the basket, unless the payment is refused', async () => {
    const path = await basketWith(101, await lineFor(BURGER));
    // The platform compares the payment with the total, so the tests read it from the basket
    // instead of repeating a price.
    const { total } = (await ask(path)).body;
    // One payment is too small by 1, and two are refused because of their card numbers. All of
    // them leave the basket open, or the next submission could not succeed.
    const refusals = [cash(total - 1), card('4111111111110203', total), card('4111111111119003', total)];
    const refused = await Promise.all(refusals.map((payment) => send('POST', `${path}/submit`, payment)));
    expect(refused.map(({ body }) => body.num)).toEqual([200, 203, 202]);

    const { body: order } = await send('POST', `${path}/submit`, card('4111111111111111', total));
    expect(order).toMatchObject({ status: 'Pending Manual Fire', total, vendorid: 101 });
    // After the order, the basket can't be submitted, read or changed: each attempt is refused
    // with 209.
    const again = await Promise.all([
      send('POST', `${path}/submit`, card('4111111111111111', total)),
      ask(path),
      send('POST', `${path}/products/batch`, { products: [] }),
    ]);
    expect(again.map(({ body }) => body.num)).toEqual([209, 209, 209]);
    // Five submissions are three refused ones, the successful one and the repeated one. They have
    // made a single order.
    expect((await ask('/demo/orders')).body).toMatchObject([{ id: order.id, total, submissions: 5 }]);
  });

  test('creates an order whose status changes as time passes', async () => {
    const path = await basketWith(101, await lineFor(BURGER));
    await send('PUT', `${path}/deliverymode`, { deliverymode: 'curbside' });
    const { body: basket } = await ask(path);
    const { body: order } = await send('POST', `${path}/submit`, cash(basket.total));
    // Asks again each time, because the server brings orders up to date when a request arrives,
    // not when the clock moves.
    const now = async () => {
      const { body } = await ask(`/olo/orders/${order.id}`);
      return [body.status, body.arrivalstatus];
    };
    expect(await now()).toEqual(['Pending Manual Fire', 'Not Arrived']);
    // Fires the order by hand, which lets it leave its pending status as the clock advances.
    await send('POST', `/olo/orders/byid/${order.id}/manualfire`, {});
    clock.add(150);
    expect(await now()).toEqual(['In Progress', 'Not Arrived']);
    // An order in progress can no longer be cancelled.
    expect((await send('POST', `/olo/orders/${order.id}/cancel`, {})).body.num).toBe(202);
    await send('POST', `/olo/orders/${order.id}/arrival`, { arrival: 'arrived' });
    clock.add(60);
    expect(await now()).toEqual(['Completed', 'Arrived']);
  });

  test('for another day starts the order shortly before its time, and accepts no arrival before that day', async () => {
    const path = await basketWith(102, await lineFor(1021201));
    await send('PUT', `${path}/deliverymode`, { deliverymode: 'curbside' });
    // Noon on the next day, while the clock still shows the 21st. The arrival that follows is
    // therefore refused.
    await send('PUT', `${path}/timewanted`, at(12, 22));
    const { total } = (await ask(path)).body;
    const { id } = (await send('POST', `${path}/submit`, cash(total))).body;
    const arrive = () => send('POST', `/olo/orders/${id}/arrival`, { arrival: 'arrived' });
    const now = async () => (await ask('/demo/orders')).body[0];
    expect((await arrive()).body.num).toBe(202);
    // This is 11:45 in Dayton, a quarter of an hour before the wanted time.
    clock.set(new Date('2026-12-22T16:45:00Z'));
    expect((await arrive()).status).toBe(200);
    // One arrival is counted, so the refused attempt has left no trace. The order starts below
    // without being fired by hand.
    expect(await now()).toMatchObject({ status: 'Scheduled', arrivalstatus: 'Arrived', arrivals: 1 });
    clock.add(5 * 60);
    expect((await now()).status).toBe('In Progress');
  });

  test('a changed order cancels the old one, and refunds its gift card', async () => {
    const path = await basketWith(101, await lineFor(BURGER));
    const { total } = (await ask(path)).body;
    // The number has spaces here and none in the balance request, yet both must reach the same
    // card.
    const billingfields = [
      { name: 'number', value: '6000 1234 2500' },
      { name: 'pin', value: '1234' },
    ];
    const gift = { billingaccounts: [{ billingmethod: 'storedvalue', billingfields, amount: total }] };
    // Asks through the basket's path, which still works for this purpose after the basket has
    // become an order.
    const balance = async () => {
      const asked = { cardnumber: '600012342500', pin: '1234' };
      return (await send('POST', `${path}/billingschemes/2/retrievebalance`, asked)).body.balance;
    };
    const { body: order } = await send('POST', `${path}/submit`, gift);
    // The card starts with 25.
    expect(await balance()).toBeCloseTo(25 - total);

    // Editing returns a new basket and leaves the old order as it is. The old order is cancelled
    // when that basket is submitted.
    const { body: changed } = await send('POST', `/olo/orders/${order.id}/edit`, {});
    expect((await ask(`/olo/orders/${order.id}`)).body.status).toBe('Pending Manual Fire');
    // Paying in cash keeps the gift card out of the new order, so a balance of exactly 25 proves
    // the refund.
    await send('POST', `/olo/baskets/${changed.id}/submit`, cash(changed.total));
    expect((await ask(`/olo/orders/${order.id}`)).body.status).toBe('Canceled');
    expect(await balance()).toBe(25);
  });
});

describe('provoked failures', () => {
  test('affect only the next matching request', async () => {
    // The condition is a part of the method and path. The request for countries doesn't match and
    // must not use up the failure; the first creation does, and the second one succeeds.
    await ask('/demo/next?on=POST /api/olo/baskets&num=217');
    expect((await ask('/countries')).status).toBe(200);
    expect((await send('POST', '/olo/baskets/create', { vendorid: 101 })).body.num).toBe(217);
    expect((await send('POST', '/olo/baskets/create', { vendorid: 101 })).status).toBe(200);
  });

  test('can be set by header, as a challenge, or until the reset', async () => {
    // The header is written like a query string, so the plus sign becomes a space.
    const late = await ask('/countries', { 'x-demo-fail': 'num=206&message=Too+late' });
    expect(late.body).toMatchObject({ num: 206, message: 'Too late' });
    await ask('/demo/next?on=/countries&challenge');
    expect((await ask('/countries')).headers['cf-mitigated']).toBe('challenge');
    // With times=0 the failure isn't used up: both requests fail, and the reset ends it.
    await ask('/demo/next?on=/countries&status=503&times=0');
    expect([(await ask('/countries')).status, (await ask('/countries')).status]).toEqual([503, 503]);
    await ask('/demo/reset');
    expect((await ask('/countries')).status).toBe(200);
  });

  test('lose a response after its headers, because without headers a browser sends the request again', async () => {
    const path = await basketWith(101, await lineFor(BURGER));
    // A lost response needs a real connection, so this test calls fetch on a listening server.
    const url = `${await listen()}/api${path}/tip`;
    // "before" loses the request's effect as well, while "after" stores the tip and loses just the
    // answer. "before" must come first, because the other case leaves a tip of 2.
    for (const [drop, tip] of [
      ['before', 0],
      ['after', 2],
    ]) {
      const headers = { 'x-demo-fail': `drop=${drop}` };
      const answer = await fetch(url, { method: 'PUT', body: '{ "amount": 2 }', headers });
      // fetch itself succeeds because the headers arrive. Reading the body is what fails.
      await expect(answer.text()).rejects.toThrow();
      expect((await ask(path)).body.tip).toBe(tip);
    }
  });
});

test('older paths are recognised, also with a token, and foreign origins are accepted', async () => {
  const { body } = await ask('/restaurants/101/menu');
  expect(body.restaurant.id).toBe(101);
  // The text "null" in place of a token doesn't count as a signed-in member.
  expect((await ask('/olo/users/null/faves')).status).toBe(401);
  const preflight = await send('OPTIONS', '/olo/baskets/create', undefined, {
    origin: 'http://localhost:4200',
    'access-control-request-headers': 'clientid',
  });
  expect(preflight.status).toBe(204);
  // The date is the platform clock's, not the real one. Browsers hide this header from scripts of
  // other origins unless it is exposed.
  expect(preflight.headers).toMatchObject({
    'access-control-allow-origin': 'http://localhost:4200',
    'access-control-allow-headers': 'clientid',
    'access-control-expose-headers': expect.stringContaining('date'),
    date: 'Mon, 21 Dec 2026 17:00:00 GMT',
  });
});
