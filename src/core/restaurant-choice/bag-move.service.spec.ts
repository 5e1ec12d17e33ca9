import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Answers, basketAt, facadeWith, refusal, restaurant } from '../facade/facade-fixture';
import { OrderChoices } from './order-choices.service';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ModalController } from '../shell/modal-controller.adapter';
import { PageLeft, PageVisit } from '../shell/page-visit';
import { PopoverService } from '../shell/popover.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { pause } from '../util/pause';
import { BagMoveService } from './bag-move.service';

const product = (id: number, name: string) => new Product({ id, chainproductid: id, name });
const [fries, rings] = [product(1, 'Fries'), product(2, 'Onion Rings')];
const lines = [fries, rings].map(
  (categoryProduct) =>
    new BasketProduct({ id: 70 + categoryProduct.id, name: categoryProduct.name, quantity: 1, categoryProduct }),
);
const menuWith = (...products: Product[]) => new Menu({ id: 102, categories: [{ id: 1, name: 'Sides', products }] });
const MENU = ['/location', 'main-st', 'menu'];

/**
 * Starts with two items on Main Street, and opens the URL of the restaurant on Mill Lane. `answer` is the guest's answer
 * to questions, or what they do instead.
 */
async function follow(
  there: Partial<Restaurant>,
  answer?: boolean | (() => boolean | undefined),
  answers: Answers = {},
  bag: object = {},
  visit = new PageVisit(),
) {
  const asked: Record<string, unknown>[] = [];
  const modal = {
    present: async () => undefined,
    onDidDismiss: async () => ({ data: typeof answer === 'function' ? answer() : answer }),
    dismiss: async () => undefined,
    remove: () => undefined,
  };
  const controller = {
    create: async ({ componentProps }: { componentProps: Record<string, unknown> }) => (
      asked.push(componentProps),
      modal
    ),
  };
  const popovers = { presentPopover: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      // No other page opens.
      provideRouter([{ path: '**', children: [], canActivate: [() => pause().then(() => false)] }]),
      { provide: ModalController, useValue: controller },
      { provide: PopoverService, useValue: popovers },
    ],
  });
  const places = [
    restaurant(101, { slug: 'main-st' }),
    restaurant(102, {
      slug: 'mill-ln',
      streetaddress: '8 Mill Ln',
      isavailable: true,
      supportsonlineordering: true,
      menu: menuWith(fries, rings),
      ...there,
    }),
  ];
  const facade = facadeWith({
    location: (id: unknown) => places.find((place) => place.id === id || place.slug === id),
    deleteFromBasket: (basket: Basket, { id }: BasketProduct) =>
      new Basket({ ...basket, products: basket.products.filter((line) => line.id !== id) }),
    transfer: (basket: Basket) => new Basket({ ...basket, vendorid: 102, restaurant: places[1] }),
    getBasket: (basket: Basket) => basket,
    createBasket: basketAt(102, { id: 'b2' }),
    ...answers,
  });
  facade.dispatch(
    'SET_BASKET',
    basketAt(101, { products: lines, subtotal: 6, deliverymode: 'pickup', restaurant: places[0], ...bag }),
  );
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  const open = () => facade.actions.getLocation('mill-ln');
  await TestBed.inject(BagMoveService).goTo('mill-ln', visit, open);
  const { basket } = facade.now();
  const food = basket?.products.map(({ name }) => name);
  return { ...facade, asked, goTo, told: popovers.presentPopover.mock.calls, vendor: basket?.vendorid, food };
}

test('moves a basket without changes and shows the new restaurant', async () => {
  const { asked, vendor, food, told } = await follow({});
  expect([asked, vendor, food]).toEqual([[], 102, ['Fries', 'Onion Rings']]);
  expect(told).toEqual([[null, 'Ordering from 8 Mill Ln', '', 'bag-24']]);
});

test('doesn’t show the new restaurant if the guest has returned to the old one meanwhile', async () => {
  const transfer = (basket: Basket, place: Restaurant) => {
    if (place.id === 102) void TestBed.inject(AppStateActions).getLocation('main-st');
    return new Basket({ ...basket, vendorid: place.id, restaurant: place });
  };
  const { vendor, told } = await follow({}, undefined, { transfer });
  expect([vendor, told]).toEqual([101, []]);
});

test('after Back to the old menu, the bag still moves to the restaurant that was chosen in the finder', async () => {
  const transfer = async (basket: Basket, place: Restaurant) => {
    await new Promise((resolve) => setTimeout(resolve));
    return new Basket({ ...basket, vendorid: place.id, restaurant: place });
  };
  const { actions } = await follow({}, undefined, { transfer });
  const visit = new PageVisit();
  visit.begin();
  const choice = TestBed.inject(OrderChoices).make(async () => {
    await actions.transferBasket(101);
    visit.end(); // the finder opens the new menu
    return true;
  });
  const back = TestBed.inject(BagMoveService).goTo('mill-ln', visit, () => actions.getLocation('mill-ln'));
  await expect(back).rejects.toBeInstanceOf(PageLeft);
  await choice;
  expect((await actions.knownBasket())?.vendorid).toBe(101);
});

const refused = { transfer: refusal(202, 'Please make a selection for Fries.') };
test.each<[string, Partial<Restaurant>, Answers, object, object, string[]]>([
  ['has no onion rings', { menu: menuWith(fries) }, {}, {}, { invalids: [lines[1]] }, ['Fries']],
  [
    'has other hand-off modes',
    { canpickup: false, supportsdispatch: true },
    {},
    {},
    { changes: ['Your order would no longer be for pickup.'] },
    ['Fries', 'Onion Rings'],
  ],
  [
    'may be too far away for a delivery',
    { candeliver: true },
    {},
    { deliverymode: 'delivery', deliveryaddress: { streetaddress: '12 Oak Ave' } },
    { changes: ['This location may not deliver to 12 Oak Ave.'] },
    ['Fries', 'Onion Rings'],
  ],
  [
    'takes no bag over',
    { supportsbaskettransfers: false },
    {},
    {},
    { changes: [expect.stringContaining("can't be moved")] },
    [],
  ],
  ['refuses this basket', {}, refused, {}, { changes: [expect.stringContaining("can't be moved")] }, []],
])('asks before it moves to a restaurant that %s', async (_, there, answers, bag, question, left) => {
  const stay = await follow(there, undefined, answers, bag);
  expect(stay.asked).toEqual([expect.objectContaining(question)]);
  expect([stay.vendor, stay.food]).toEqual([101, ['Fries', 'Onion Rings']]);
  expect(stay.goTo.mock.calls).toEqual([[MENU, { replaceUrl: true }]]);

  TestBed.resetTestingModule();
  const go = await follow(there, true, answers, bag);
  expect([go.vendor, go.food]).toEqual([102, left]);
  expect(go.goTo).not.toHaveBeenCalled();
});

describe('a guest who leaves the restaurant stays where they are, and the bag stays, too', () => {
  const visit = new PageVisit();
  const leave = () => {
    vi.spyOn(Router.prototype, 'url', 'get').mockReturnValue('/order/my-bag');
    // A page ends a moment after the next one has opened.
    setTimeout(() => visit.end());
    return undefined;
  };
  const comeBack = () => {
    visit.end();
    visit.begin();
  };

  test.each<[string, true | (() => undefined), () => void]>([
    ['before the restaurant refuses the bag', true, leave],
    ['the same, and returns', true, comeBack],
    ['with Back, instead of an answer', leave, () => undefined],
  ])('%s', async (_, answer, act) => {
    visit.begin();
    const transfer = () => (act(), refused.transfer);
    await expect(follow({}, answer, { transfer }, {}, visit)).rejects.toBeInstanceOf(PageLeft);
    expect(TestBed.inject(AppStateSelectors).now().basket?.vendorid).toBe(101);
  });
});

test('a guest who stays because the next page does not open is asked again', async () => {
  const answers = [() => void TestBed.inject(Router).navigateByUrl('/order/my-bag'), () => true];
  const { asked, vendor } = await follow({ menu: menuWith(fries) }, () => answers.shift()!());
  expect([asked.length, vendor]).toEqual([2, 102]);
});

test('the link to a restaurant with its own ordering site opens the first page of a kiosk, and the bag stays', async () => {
  CoreEnvironment.isKiosk = true;
  const opened = vi.spyOn(Router.prototype, 'navigateByUrl').mockResolvedValue(true);
  const visit = new PageVisit();
  const following = follow({ gorvel: { redirect: 'https://mill.test' } }, true, {}, {}, visit);
  await vi.waitFor(() => expect(opened).toHaveBeenCalledExactlyOnceWith('/'));
  visit.end();
  await expect(following).rejects.toBeInstanceOf(PageLeft);
  expect(TestBed.inject(AppStateSelectors).now().basket?.vendorid).toBe(101);
});

test('names items that couldn’t be moved', async () => {
  const transfer = basketAt(102, { products: [lines[0]], 0: 'Onion Rings' });
  const { alerts, told } = await follow({}, undefined, { transfer });
  expect(String(alerts()[0].description)).toContain('Onion Rings');
  expect(told).toEqual([]);
});
