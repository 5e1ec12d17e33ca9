/*
 * Runs the availability checks against a fake clock, with baskets put into the state by
 * `dispatch`. Creating the service in `setUp` starts its timers, so most tests only move the clock
 * and then read the state or the requests in `sent`. The last test calls the service directly.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Answers, basketAt, facadeWith, member, offline, restaurant } from '../facade/facade-fixture';
import { DefaultTranslations } from '../i18n/default-translations';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { Settings } from '../settings/settings';
import { FreshStartService } from '../shell/fresh-start';
import { AvailabilityService } from './availability.service';

const BREAKFAST = [{ key: 'availability', value: '{"endTime":"11:00"}' }];

/**
 * The metadata goes on `categoryProduct`, because the check asks that product, not the line,
 * whether it is available.
 */
function line(id: number, name: string, metadata: object[] = []): BasketProduct {
  const categoryProduct = new Product({ id, chainproductid: id, name, metadata });
  return new BasketProduct({ id, productId: id, name, categoryProduct });
}

const fries = line(1, 'Fries');
const eggs = line(2, 'Eggs', BREAKFAST);
const pancakes = line(3, 'Pancakes', BREAKFAST);
const bagWith = (products: BasketProduct[], data: object = {}) =>
  basketAt(101, { restaurant: restaurant(101), products, ...data });

function setUp(answers: Answers = {}, settings: Settings = {}) {
  // One minute before `BREAKFAST` ends. The clock must be faked before the service exists, because
  // its constructor reads the time and starts the intervals.
  vi.useFakeTimers({ now: new Date('2026-12-21T10:59:00-05:00') });
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  const facade = facadeWith(answers, { isKiosk: false, ...settings });
  // Only the restart is replaced; `forgetGuest` still runs and clears the state.
  const begin = vi.spyOn(TestBed.inject(FreshStartService), 'begin').mockReturnValue();
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  return { ...facade, begin, service: TestBed.inject(AvailabilityService) };
}

describe('the check of the basket', () => {
  // The periodic check passes no restaurant, so the selected one with its empty menu must not cost
  // the basket its fries.
  test('ignores the menu of another restaurant', async () => {
    const { sent, dispatch } = setUp();
    dispatch('SET_LOCATION', restaurant(102, { menu: new Menu() }));
    dispatch('SET_BASKET', bagWith([fries]));
    await vi.advanceTimersByTimeAsync(9000);
    expect(sent).toEqual([]);
  });

  test('names only the items that it could remove', async () => {
    const { now, sent, dispatch } = setUp({
      deleteFromBasket: (_: Basket, { id }: BasketProduct) => (id === eggs.id ? bagWith([fries, pancakes]) : offline()),
      getBasket: () => now().basket,
    });
    dispatch('SET_BASKET', bagWith([fries, eggs, pancakes]));
    await vi.advanceTimersByTimeAsync(30_000);
    expect(sent).toEqual([]);
    // It is now 11:01:03, so both breakfast items are due for removal, but deleting the pancakes
    // fails.
    await vi.advanceTimersByTimeAsync(93_000);
    expect(now().basket?.products).toEqual([fries, pancakes]);
    expect(now().alertContent).toMatchObject({
      title: 'Item(s) are unavailable',
      description: [expect.stringMatching(/removed from your basket Eggs$/)],
    });
    // Three more checks fail to delete the pancakes again. With nothing removed, no new alert may
    // open.
    dispatch('CLOSE_ALERT_MODAL', undefined);
    await vi.advanceTimersByTimeAsync(9000);
    expect(now().openAlert).toBe(false);
  });

  // The chosen time, 10:30, is before the clock's 10:59, so each check stops before it looks at
  // the chili.
  test('doesn’t change an order whose time has passed', async () => {
    const { sent, dispatch } = setUp();
    const lunch = line(4, 'Chili', [{ key: 'availability', value: '{"startTime":"12:00"}' }]);
    dispatch('SET_BASKET', bagWith([lunch], { timemode: 'advance', timewanted: '20261221 10:30' }));
    await vi.advanceTimersByTimeAsync(120_000);
    expect(sent).toEqual([]);
  });
});

test('an unattended kiosk deletes the guest’s data, then restarts every few minutes', async () => {
  const { now, begin, dispatch } = setUp({}, { isKiosk: true });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', bagWith([fries]));
  dispatch('ADD_GUEST_ADDRESS', new UserDeliveryAddress({ streetaddress: '12 Elm St' }));
  dispatch('SET_USER_TIP', undefined);
  document.body.click();
  await vi.advanceTimersByTimeAsync(200_000);
  // The service listens on `document`, so the event has to bubble. It restarts the idle time at
  // 200 seconds; 299 seconds later the limit of 300 isn't reached.
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));
  await vi.advanceTimersByTimeAsync(299_000);
  expect([!!now().authentication, begin.mock.calls.length]).toEqual([true, 0]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(now().basket).toBeNull();
  expect(now().authentication).toBeFalsy();
  expect(now()).toMatchObject({ addressesGuest: [], userTip: false });
  expect(begin).toHaveBeenCalledOnce();

  // Checks come every 3 seconds and the idle time must exceed 300, so restarts are 303 seconds
  // apart, about 12 in an hour.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(begin.mock.calls.length).toBeGreaterThan(10);

  // After a reload, a guest may have a bag without having touched the page.
  dispatch('SET_BASKET', bagWith([fries]));
  // Longer than the 303 seconds between restarts, so one surely falls within it.
  await vi.advanceTimersByTimeAsync(310_000);
  expect(now().basket).toBeNull();
});

test('checks another restaurant’s menu, even if it is closed', async () => {
  const menu = new Menu({ categories: [{ name: 'Sides', products: [{ id: 91, chainproductid: 1, name: 'Fries' }] }] });
  const { service, sent, dispatch } = setUp({ location: restaurant(102, { menu }) });
  dispatch('SET_BASKET', bagWith([fries, eggs]));
  // The restaurant is passed without a menu, which causes the one `location` request. Fries match
  // by `chainproductid` 1, although the menu's own id is 91.
  expect(await service.checkForUnavailableProducts(restaurant(102))).toEqual([eggs]);
  expect(sent).toEqual(['location']);
  // The menu has the fries, so `false` comes from the opening hours.
  expect(await service.itemAvailableNow(restaurant(102, { menu }), fries.categoryProduct)).toBe(false);
});
