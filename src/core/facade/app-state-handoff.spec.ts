import { Basket } from '../models/basket.model';
import { OrderCustomField } from '../models/custom-field.model';
import { TimeWanted } from '../models/time-wanted.model';
import { dayjs } from '../util/date';
import { basketAt, facadeWithBasket, offline, restaurant } from './facade-fixture';

test('a change whose response is lost succeeds if the basket contains it', async () => {
  let platform = basketAt(101, { deliverymode: 'pickup', tip: 1 });
  const lost = (name: string) => (_: Basket, value: unknown) => {
    platform = basketAt(101, { ...platform, [name]: value });
    return offline();
  };
  const { actions, now } = facadeWithBasket(
    { getBasket: () => platform, applyTip: lost('tip'), deliveryMode: lost('deliverymode') },
    platform,
  );
  await actions.applyTip(1, 1.5);
  await actions.makeCurbside();
  expect(now().basket).toMatchObject({ tip: 1.5, deliverymode: 'curbside' });
});

test('sends an equal value again if the stored basket may be outdated', async () => {
  const tips: number[] = [];
  let isOffline = true;
  const { actions } = facadeWithBasket(
    {
      getBasket: () => (isOffline ? offline() : basketAt(101, { tip: 2 })),
      applyTip: (_: Basket, tip: number) => tips.push(tip) && (isOffline ? offline() : basketAt(101, { tip })),
    },
    { tip: 1.5 },
  );
  await expect(actions.applyTip(2, 2)).rejects.toMatchObject({ status: 0 });
  expect(actions.isBasketUnsure()).toBe(true);
  isOffline = false;
  await actions.applyTip(1, 1.5);
  expect(tips).toEqual([2, 1.5]);
  expect(actions.isBasketUnsure()).toBe(false);
});

const timewanted = dayjs('2026-12-21T17:30:00-05:00').utcOffset(-5);

describe('the time wanted', () => {
  const customfields = [new OrderCustomField({ id: 4, label: 'timewanted' })];

  test('is sent in the restaurant’s time zone, and copied into its custom field', async () => {
    const fields: OrderCustomField[] = [];
    const times: TimeWanted[] = [];
    const basket = basketAt(101, { restaurant: restaurant(101), timewanted, customfields });
    const { actions } = facadeWithBasket({
      timeWanted: (_: Basket, time: TimeWanted) => times.push(time) && basket,
      updateCustomField: (field: OrderCustomField) => fields.push(field) && basket,
    });
    await actions.setTimeWanted(timewanted);
    expect(times).toMatchObject([{ year: 2026, month: 12, day: 21, hour: 17, minute: 30, ismanualfire: false }]);
    expect(fields).toMatchObject([{ id: 4, value: '2026-12-21T17:30:00.000-05:00' }]);
  });

  test('is not sent again, unless the order is to wait for the guest', async () => {
    const { actions, sent } = facadeWithBasket({ timeWanted: (basket: Basket) => basket }, { timewanted });
    await actions.setTimeWanted(timewanted);
    expect(sent).toEqual([]);
    await actions.setTimeWanted(null, true);
    expect(sent).toEqual(['timeWanted']);
  });
});

test.each([
  ['is emptied if the order has become ASAP', { timemode: 'asap' }, ''],
  ['is corrected after a lost request', { timemode: 'advance', timewanted }, '2026-12-21T17:30:00.000-05:00'],
  ['stays if the order waits for the guest', { timemode: 'manualfire' }, 'old'],
])('before an order, the field "timewanted" %s', async (_, data, value) => {
  const fields = (text: string) => [new OrderCustomField({ id: 4, label: 'timewanted', value: text })];
  const { actions, now } = facadeWithBasket(
    {
      updateCustomField: (field: OrderCustomField) => basketAt(101, { ...data, customfields: fields(field.value!) }),
      validate: (basket: Basket) => basket,
    },
    { ...data, customfields: fields('old') },
  );
  await actions.validateBasket();
  expect(now().basket?.customfields?.[0].value).toBe(value);
});

test('sends a saved address for this order only', async () => {
  const addresses: object[] = [];
  const { actions } = facadeWithBasket({
    deliveryAddress: (basket: Basket, address: object) => addresses.push(address) && basket,
  });
  const saved = { id: 12, city: 'Dayton' };
  await actions.makeDelivery(saved);
  expect(addresses).toMatchObject([{ id: 0, city: 'Dayton' }]);
  expect(saved.id).toBe(12);
});
