/*
 * Tests both order cards and the filter for options, with one order and one favourite that share
 * the same two products. A helper creates either card with its inputs, a signed-in member and a
 * stored favourite, and adds a modal token only when the card should act as a dialog. Tests then
 * tap buttons by their labels, answer questions through the facade and wait until the screen has
 * caught up.
 */
import { Type, inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, facadeWith, member, offline, restaurant } from '../../../core/facade/facade-fixture';
import { FavoriteOrder } from '../../../core/models/favorite-order.model';
import { Order } from '../../../core/models/order.model';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { MParticleService } from '../../analytics/mparticle.service';
import { CustomFavoriteOrderCardComponent } from './custom-favorite-order-card.component';
import { CustomRecentOrderCardComponent } from './custom-recent-order-card.component';
import { FilterChoicesPipe } from './filter-choices.pipe';

/**
 * The first choice is only an instruction, so the details should list just "Cheddar".
 */
const burger = {
  name: 'Smoky Bacon',
  quantity: 2,
  totalcost: 15.98,
  choices: [{ name: 'Choose a Cheese' }, { name: 'Cheddar' }],
};
const tea = { name: 'Iced Tea', quantity: 1, totalcost: 2.49 };
const place = restaurant(101, {
  name: 'Main Street',
  storename: 'Main Street',
  streetaddress: '210 Main St',
  city: 'Dayton',
});
/**
 * The amounts add up: 15.98 + 2.49 = 18.47, and with 1.39 tax 19.86. Fields in data replace the
 * defaults, as they are spread last.
 */
const placed = (data: object = {}) =>
  new Order({
    ...{ id: 'o1', vendorid: 101, status: 'Completed', deliverymode: 'pickup', restaurant: place },
    ...{ products: [burger], unavailableproducts: [tea], subtotal: 18.47, salestax: 1.39, tip: 0, total: 19.86 },
    ...data,
  } as object);
/**
 * Has the same lines as the placed order, including the tea that is sold out there, so the heart
 * of that order should find this favourite.
 */
const usual = new FavoriteOrder({
  id: 7,
  name: 'The usual',
  vendorid: 101,
  products: [burger, tea] as never,
  restaurant: place,
});

/**
 * Dismiss is a mock, so a test can see whether the dialog closed. For a tile the token is null,
 * which the card treats like no modal.
 */
function show(card: Type<unknown>, inputs: Record<string, unknown>, answers: Answers = {}) {
  const dismiss = vi.fn(async () => true);
  const report = () => undefined;
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: CustomAnalyticsService, useValue: { favoriteEvent: report } },
      { provide: MParticleService, useValue: { sendFavoriteOrderToMP: report } },
      { provide: IonModalToken, useValue: inputs['isModal'] ? { dismiss } : null },
    ],
  });
  const facade = facadeWith({ favoriteOrders: [], ...answers }, { searchForAssociatedFavorite: true });
  facade.dispatch('AUTHENTICATE', member());
  // Puts the favourite into the state directly, without a request. Tests that need another list
  // dispatch again after this.
  facade.dispatch('FAVORITE_ORDERS', [usual]);
  // Binding at creation sets required inputs before the first change detection reads them.
  const bindings = Object.entries(inputs).map(([name, value]) => inputBinding(name, () => value));
  const fixture = TestBed.createComponent(card, { bindings });
  // Runs ngOnInit, so an unfinished order in a dialog starts its reload here.
  fixture.detectChanges();
  const screen = screenOf(fixture);
  /** Whether the text is shown, ignoring white space. */
  const says = (text: string) => screen.text().replace(/\s/g, '').includes(text.replace(/\s/g, ''));
  return { ...facade, ...screen, says, dismiss };
}

const showOrder = (order: Order, answers: Answers = {}, isModal = true) =>
  show(CustomRecentOrderCardComponent, { order, selectedLocation: place, isModal }, answers);

test('the heart of an order follows the favourites, even if they change elsewhere', async () => {
  const { says, control, tap, answer, settle, dispatch } = showOrder(placed(), {}, false);
  // The sold-out tea counts as the one further item.
  expect(says('Smoky Bacon + 1 more item Location: Main Street Order Type: Pick Up')).toBe(true);
  await tap('Click to remove The usual from favorite orders.');
  answer(true);
  const empty = 'Click to favorite your order with Smoky Bacon.';
  await vi.waitFor(async () => {
    await settle();
    control(empty);
  });
  // Stands for a change made outside this card: no tap happens, yet the heart must be filled
  // again.
  dispatch('FAVORITE_ORDERS', [usual]);
  await settle();
  expect(() => control(empty)).toThrow();
});

test('a tap on the heart first loads the favourites if they are missing, and adds no duplicate', async () => {
  let favoriteOrders: unknown = offline();
  const { alerts, dispatch, tap, settle, control } = showOrder(placed(), { favoriteOrders: () => favoriteOrders });
  // Undefined means that the favourites are not loaded, unlike an empty list, which means that
  // there are none.
  dispatch('FAVORITE_ORDERS', undefined);
  await settle();
  const heart = 'Click to favorite your order with Smoky Bacon.';
  await tap(heart);
  await vi.waitFor(() => expect(alerts().length).toBe(1));
  favoriteOrders = [usual];
  // This tap loads a list that already holds a matching favourite, so the heart just becomes
  // filled. The alert count stays at 1, the one from the failed load.
  await tap(heart);
  await vi.waitFor(async () => {
    await settle();
    control('Click to remove The usual from favorite orders.');
  });
  expect(alerts().length).toBe(1);
});

// The texts also prove what is absent. "Iced Tea $2.49 Subtotal" leaves no room for a quantity of
// 1, and "Subtotal" directly before "Taxes" leaves none for a row in between. With the coupon,
// 18.47 - 2 + 1.39 = 17.86.
test.each([
  ['sold-out items and chosen options', {}, ['Smoky Bacon Cheddar $15.98 Qty: 2', 'Iced Tea $2.49 Subtotal']],
  ['only amounts that are not zero', {}, ['Subtotal $18.47 Taxes $1.39 ORDER TOTAL $19.86']],
  ['the discount of a coupon', { discount: 2, total: 17.86 }, ['Discount -$2.00 Taxes $1.39 ORDER TOTAL $17.86']],
  [
    'the address of a delivery',
    { deliverymode: 'delivery', deliveryaddress: { streetaddress: '12 Oak Ave', city: 'Dayton', zipcode: '45402' } },
    ['Delivery To: 12 Oak Ave, Dayton, 45402'],
  ],
])('the details of an order show %s', (_, data, texts) => {
  const { says } = showOrder(placed(data));
  // Comparing the missing texts with an empty list makes a failure print exactly those that were
  // not found.
  expect(texts.filter((part) => !says(part))).toEqual([]);
});

test.each([
  ['in its current state', placed(), 'Completed'],
  ['as in the list, without a connection', offline(), 'In Progress'],
])('an unfinished order is shown %s', async (_, order, state) => {
  // The card starts with "In Progress" in both cases. Only the answer to the reload differs, so
  // the tag shows whether that answer or the passed order was used.
  const { text, settle } = showOrder(placed({ status: 'In Progress' }), { order });
  await settle();
  expect(text('.tag')).toBe(state);
});

test('the dialog of a favourite closes only if the favourite is removed', async () => {
  const inputs = { favoriteOrder: usual, storeInfo: place, isModal: true };
  const { tap, answer, control, dismiss, says, settle } = show(CustomFavoriteOrderCardComponent, inputs);
  // Lines of a favourite have no prices, so here even a quantity of 1 is shown.
  expect(says('Iced Tea Qty: 1')).toBe(true);
  const heart = 'favorite button, select to unfavorite The usual';
  await tap(heart);
  expect(control(heart).getAttribute('aria-busy')).toBe('true');
  // Declining must end the busy state and keep the dialog. Waiting for that comes first, so the
  // check for dismiss does not run too early.
  answer(false);
  await vi.waitFor(async () => {
    await settle();
    expect(control(heart).hasAttribute('aria-busy')).toBe(false);
  });
  expect(dismiss).not.toHaveBeenCalled();
  await tap(heart);
  answer(true);
  await vi.waitFor(() => expect(dismiss).toHaveBeenCalledOnce());
});

test('the buttons of a favourite name its restaurant if another one has a favourite of this name', async () => {
  const { control, dispatch, settle } = show(CustomFavoriteOrderCardComponent, { favoriteOrder: usual });
  // The end anchor matters: without it, the pattern would not show that nothing follows the name.
  control(/reorder favorite order The usual\.$/);
  // Vendor 110 differs from the 101 of the shown favourite, which makes the name ambiguous.
  dispatch('FAVORITE_ORDERS', [usual, new FavoriteOrder({ id: 8, name: 'The usual', vendorid: 110 })]);
  await settle();
  control(/reorder favorite order The usual at Main Street\.$/);
});

test('hides options that are only instructions', () => {
  // "Add Extra" goes but "Add Extra Cheese" stays, so the filter must not drop a name for its
  // first words alone.
  const names = ['', 'CHOOSE ONE', 'Customize', 'Add Extra', 'Add Extra Cheese', 'Customize It'];
  const kept = new FilterChoicesPipe().transform(names.map((name) => ({ name })));
  expect(kept.map(({ name }) => name)).toEqual(['Add Extra Cheese', 'Customize It']);
  expect(new FilterChoicesPipe().transform(undefined)).toEqual([]);
});
