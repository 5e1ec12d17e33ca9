import { BasketProduct } from '../models/basket-product.model';
import { UserBillingAccount } from '../models/billing.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { dayjs } from '../util/date';
import { isScheduled } from './content-schedule';
import { basketAt, facadeWith, member, offline, refusal, restaurant } from './facade-fixture';

describe('checkout', () => {
  const payment = () =>
    new SubmitPayment({
      authtoken: 'secret',
      billingaccounts: [
        { billingmethod: 'creditcard', amount: 9, cardnumber: '4111', cvv: '123', token: 'secret', saveonfile: true },
        { billingmethod: 'storedvalue', amount: 1, billingfields: [{ name: 'pin', value: '4111' }] },
      ],
    });

  test('stores the order for the confirmation page, but no card data', async () => {
    const { actions, now, dispatch } = facadeWith({ multiplePayments: new Order({ id: 'o1' }) });
    const basket = basketAt(101, { products: [new BasketProduct({ name: 'Fries', categoryProduct: { id: 1 } })] });
    dispatch('SET_BASKET', basket);
    dispatch('SET_LOCATION', restaurant(101));
    await actions.checkout(payment());

    const { lastSessionOrder } = now();
    expect(lastSessionOrder).toMatchObject({
      basket: { products: [{ name: 'Fries', categoryProduct: undefined }], restaurant: { id: 101 } },
      paymentData: { billingaccounts: [{ amount: 9, saveonfile: true }, { amount: 1 }] },
      orderResponse: { id: 'o1' },
    });
    expect(JSON.stringify(lastSessionOrder?.paymentData)).not.toMatch(/4111|123|secret/);
    expect(now()).toMatchObject({ basket, confirmationPageViewed: false });
  });

  test('an order with a response does not look failed, even if its basket is damaged', async () => {
    const order = new Order({ id: 'o1' });
    const { actions, dispatch } = facadeWith({ getUser: offline() });
    dispatch('AUTHENTICATE', member());
    // A basket that cannot be copied.
    dispatch('SET_BASKET', { id: 'b1', products: 'none' });
    const sentPayment = payment();
    expect(await actions.placeOrder(sentPayment, { send: async () => order })).toEqual({ kind: 'sent' });
    expect(sentPayment.usertype).toBe('user');
  });
});

test.each([
  ['is sent to the kitchen', {}, 1],
  ['is not sent to the kitchen if it is from yesterday', { timeplaced: dayjs().subtract(1, 'day') }, 0],
  ['is not sent to the kitchen if it waits for the guest', { timemode: 'manualfire' }, 0],
])('an order whose response was lost %s', async (_, data, releases) => {
  const status = 'Pending Manual Fire';
  const order = new Order({
    vendorid: 101,
    total: 10,
    status,
    timemode: 'asap',
    timeplaced: dayjs(),
    ...data,
  } as object);
  const { actions, sent, dispatch } = facadeWith({ getBasket: refusal(209), recent: [order], submitManulFire: order });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', basketAt(101, { total: 10 }));
  await actions.getBasket(true);
  await new Promise((settle) => setTimeout(settle));
  expect(sent).toContain('recent');
  expect(sent.filter((name) => name === 'submitManulFire')).toHaveLength(releases);
});

test('stores an arrival once, with the number of the order', async () => {
  const { actions, now } = facadeWith({ submitUserArrived: new Order({ oloid: '7' }) });
  await actions.sendCurbsideArrivalEventToAPI(new Order({}));
  await actions.sendCurbsideArrivalEventToAPI(new Order({}));
  expect(now().curbsideArrivalOrders).toEqual([{ oloid: '7' }]);
});

test.each([
  ['cancelled', { status: 'Canceled', arrivalstatus: 'Arrived' }, true],
  ['unchanged', { status: 'Scheduled', arrivalstatus: 'Pending' }, false],
])('after a lost response, checks whether the order was changed: %s', async (_, data, isDone) => {
  const order = new Order({ id: 'o1', oloid: '7', ...data });
  const { actions } = facadeWith({ cancelOrder: offline(), submitUserArrived: offline(), order });
  const changes = [actions.cancelRecentOrder(order), actions.sendCurbsideArrivalEventToAPI(order)];
  const ends = await Promise.allSettled(changes);
  expect(ends.map(({ status }) => status === 'fulfilled')).toEqual([isDone, isDone]);
});

test('keeps the favourite orders correct, even if responses are lost', async () => {
  const lunch = new FavoriteOrder({ id: 1, name: 'Lunch' });
  let list: FavoriteOrder[] = [];
  let isListUp = true;
  const { actions, now, dispatch } = facadeWith({
    addFavoriteOrder: () => {
      list = [lunch];
      return offline();
    },
    deleteFavoriteOrder: () => {
      list = [];
      return isListUp ? offline() : {};
    },
    favoriteOrders: () => (isListUp ? list : offline()),
  });
  dispatch('AUTHENTICATE', member());
  dispatch('FAVORITE_ORDERS', []);
  for (const isUp of [true, false]) {
    isListUp = true;
    await actions.addFavoriteBasket({ id: 'b1' }, 'Lunch');
    expect(now().favoriteOrders).toEqual([lunch]);
    isListUp = isUp;
    await actions.deleteFavoriteOrder(lunch);
    expect(now().favoriteOrders).toEqual([]);
  }
});

test('removes a deleted card and address, whichever response was lost', async () => {
  const [card, address] = [new UserBillingAccount({ accountid: 'c1' }), new UserDeliveryAddress({ id: 1 })];
  const other = new UserBillingAccount({ accountid: 'c2' });
  const { actions, now, dispatch } = facadeWith({
    deleteBillingAccount: offline(),
    deleteDeliveryAddress: {},
    billingAccounts: [other],
    deliveryAddresses: offline(),
  });
  dispatch('AUTHENTICATE', member());
  dispatch('USER_BILLING_ACCOUNTS', [card, other]);
  dispatch('USER_ADDRESSES', [address]);
  await Promise.all([actions.deleteUserBillingAccount(card), actions.deleteUserDeliveryAddress(address)]);
  expect(now()).toMatchObject({ billingAccounts: [other], addresses: [] });
  await expect(actions.deleteUserBillingAccount(other)).rejects.toMatchObject({ status: 0 });
});

test('adds and removes a favourite restaurant, even if the list cannot be loaded afterwards', async () => {
  const { actions, now, dispatch } = facadeWith({
    addFavoriteLocation: {},
    deleteFavoriteLocation: {},
    favoriteLocations: offline(),
  });
  dispatch('AUTHENTICATE', member());
  await actions.addFavoriteLocation(restaurant(101));
  dispatch('USER_FAVORITE_LOCATIONS', [restaurant(101), restaurant(102)]);
  await actions.deleteFavoriteLocation(restaurant(101));
  expect(now().favoriteLocations).toMatchObject([{ id: 102 }]);
});

test('shows each reward once, with the picture of the loyalty program', async () => {
  const reward = (reference: string, uri?: string) => ({
    reference,
    getReference: () => reference,
    getImageUri: () => uri,
  });
  const { actions, now, dispatch } = facadeWith({
    qualifyingRewards: [reward('r1'), reward('r1'), reward('r2')],
    getLoyaltyRewards: [reward('r2', 'fries.webp')],
    loyaltySchemes: offline(),
  });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', basketAt(101));
  await actions.getRewards();
  await vi.waitFor(() => expect(now().rewards).toHaveLength(2));
  expect(now().rewards?.[1]).toMatchObject({ reference: 'r2', loyaltyProviderImageUrl: 'fries.webp' });
});

describe('content is shown at the times that its editors have set', () => {
  // A Saturday.
  const at = (time: string) => vi.setSystemTime(new Date(`2026-12-19T${time}`));
  const hours = { startTime: '9:00 AM', endTime: '5:00 PM' };
  const night = { startTime: '10:00 PM', endTime: '2:00 AM' };

  test.each([
    ['in its hours', '09:00', hours, true],
    ['after its hours', '17:01', hours, false],
    ['on one of its days', '12:00', { daysOfWeek: 'Saturday,Sunday' }, true],
    ['on another day', '12:00', { daysOfWeek: 'monday' }, false],
    ['before its period', '12:00', { startsAt: '2026-12-20T00:00:00' }, false],
    ['late in the evening', '23:00', night, true],
    ['after midnight, as part of Friday', '01:00', { ...night, daysOfWeek: 'Friday' }, true],
    ['after midnight, not yet as part of Saturday', '01:00', { ...night, daysOfWeek: 'Saturday' }, false],
  ])('%s', (_, time, schedule, shows) => {
    vi.useFakeTimers();
    at(time);
    const always = { startsAt: null, endsAt: null, startTime: null, endTime: null, daysOfWeek: null };
    expect(isScheduled({ ...always, ...schedule })).toBe(shows);
  });
});
