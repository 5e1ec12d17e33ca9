import { TestBed } from '@angular/core/testing';
import { State } from '@ngrx/store';
import { OloOrderingService } from '../../core/api/olo-ordering.service';
import { ResponseCache } from '../../core/api/response-cache.service';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { BasketProduct } from '../../core/models/basket-product.model';
import { Login } from '../../core/models/credential.model';
import { SubmitPayment } from '../../core/models/submit-payment.model';
import { GlobalService } from '../../core/shell/global.service';
import { nowAt } from '../../core/util/date';
import { startPlatform, TestPlatform } from '../../core/util/local-platform-fixture';
import { createLine, openApp, TestApp } from './app-fixture';

let platform: TestPlatform;
let app: TestApp;

beforeAll(async () => {
  platform = await startPlatform();
});
beforeEach(async () => {
  await platform.demo('reset');
  app = openApp(platform);
});
afterAll(() => platform?.stop());

interface Step {
  does: string;
  /** The main request of the step, as the platform's failure tool names it. */
  asks: string;
  act: () => Promise<unknown>;
  /** Returns what the guest sees after a success. */
  shows: () => unknown;
}

function guestOrder(): Step[] {
  const { actions, now } = app;
  const line = () => now().basket?.products[0];
  const wanted = () => nowAt(now().selectedLocation?.utcoffset).add(1, 'day').hour(12).minute(0).second(0);
  return [
    {
      does: 'find restaurants',
      asks: 'stores/near',
      act: () => actions.getLocationsByAddress('Dayton, OH'),
      shows: () => now().searchLocations?.length,
    },
    {
      does: 'choose one and load its menu',
      asks: '/menu',
      act: () => actions.setLocation(now().searchLocations!.find(({ id }) => id === 101)!),
      shows: () => now().selectedLocation?.menu?.categories.length,
    },
    {
      does: 'begin an order',
      asks: 'baskets/create',
      act: () => {
        const { selectedLocation, basket } = now();
        return TestBed.inject(GlobalService).beginOrder(selectedLocation!, { basket });
      },
      shows: () => now().basket?.vendorid === 101,
    },
    {
      does: 'add a product with choices and instructions',
      asks: 'products/batch',
      act: async () => {
        const burger = await createLine(app, 'Maple Classic');
        await actions.addToBasket([new BasketProduct({ ...burger, specialinstructions: 'No nuts' })]);
      },
      shows: () => line()?.specialinstructions === 'No nuts',
    },
    {
      does: 'take two of it, with the same instructions',
      asks: 'products/batch',
      act: () => actions.updateInBasket([new BasketProduct({ ...line(), quantity: 2 })]),
      shows: () => line()?.quantity === 2 && line()?.specialinstructions === 'No nuts',
    },
    {
      does: 'want it tomorrow at noon',
      asks: 'timewanted',
      act: () => actions.setTimeWanted(wanted()),
      shows: () => now().basket?.timewanted?.format('D HH:mm') === wanted().format('D HH:mm'),
    },
    {
      does: 'give a tip',
      asks: '/tip',
      act: () => actions.applyTip(1, 1.5, false),
      shows: () => now().basket?.tip === 1.5,
    },
    {
      does: 'use a coupon',
      asks: '/coupon',
      act: () => actions.applyCoupon('SAVE5'),
      shows: () => now().basket?.coupon?.couponcode === 'SAVE5',
    },
    {
      does: 'have it checked',
      asks: 'validate',
      act: () => actions.validateBasket(),
      shows: () => now().basketWasValidated,
    },
    {
      does: 'pay in store',
      asks: 'pci/submit',
      act: () => {
        const { total: amount, tip: tipportion } = now().basket!;
        const contact = {
          firstname: 'Ann',
          lastname: 'Lee',
          emailaddress: 'a@example.com',
          contactnumber: '9375550100',
        };
        const billingaccounts = [{ billingmethod: 'cash', amount, tipportion }];
        return actions.checkout(new SubmitPayment({ ...contact, billingaccounts }));
      },
      shows: () => now().lastSessionOrder?.orderResponse,
    },
  ];
}

const placed = () => platform.demo<object[]>('orders');
/** Two burgers at 6.49, minus the coupon of 5.00, plus 7.5 % tax and the tip. */
const ORDER = { vendorid: 101, total: 10.08, submissions: 1 };

describe('a guest', () => {
  test('orders, and loads the order again', async () => {
    for (const { does, act, shows } of guestOrder()) {
      await act();
      expect(shows(), does).toBeTruthy();
    }
    expect(await placed()).toMatchObject([ORDER]);
    const { orderResponse } = app.now().lastSessionOrder!;
    const { id, total, products } = await TestBed.inject(OloOrderingService).order(orderResponse!);
    expect({ id, total, products }).toMatchObject({ id: orderResponse!.id, total: 10.08, products: [{ quantity: 2 }] });
  });

  test.each(['before', 'after'])(
    'orders only once, although the main request of each step is lost %s it reaches the platform',
    async (drop) => {
      const { now } = app;
      const steps = guestOrder();
      const paying = steps.pop()!;
      for (const { does, asks, act, shows } of steps) {
        const bag = now().basket?.id;
        await platform.demo(`next?on=${asks}&drop=${drop}`);
        const isTold = await act().then(
          () => false,
          () => true,
        );
        // If the basket was changed in spite of the lost response, the step doesn't fail.
        expect(isTold, does).toBe(!shows());
        expect(now().basket?.id, does).toBe(bag);
        if (!shows()) await act();
        expect(shows(), does).toBeTruthy();
      }

      await platform.demo(`next?on=${paying.asks}&drop=${drop}`);
      await expect(paying.act()).rejects.toBeTruthy();
      expect(paying.shows()).toBeFalsy();
      // The app has checked meanwhile whether the basket was ordered.
      if (drop === 'after') expect(now().basket).toBeNull();
      else await paying.act();
      expect(await placed()).toMatchObject([ORDER]);
    },
  );
});

describe('a member', () => {
  const signIn = (actions: AppStateActions, login: string) =>
    actions.authenticate(new Login({ login, password: 'Demo1234!' }));

  async function loadLists(actions: AppStateActions) {
    await actions.getRecentOrders();
    await actions.getFavoriteOrders();
    await actions.getSavedProducts();
    await actions.getUserAddresses();
    await actions.getUserBillingAccounts();
    await actions.getUserFavoriteLocations();
    await actions.getContactDetails();
    await actions.getWalletRewards();
  }

  test('stays signed in after the token has expired, and leaves only the e-mail address after the sign-out', async () => {
    const { actions, now } = app;
    actions.setRiddleInTheDark('encrypted address');
    await actions.setLocation(101);
    await actions.createBasket(101);
    await signIn(actions, 'ann@example.com');
    await loadLists(actions);
    const { recent, authenticationOauth: first } = now();
    expect(recent?.length).toBeGreaterThan(9);

    await platform.demo('clock?add=200');
    await actions.getRecentOrders(true);
    const { authenticationOauth: second } = now();
    expect(second?.token).not.toBe(first?.token);

    const hers = ['ann@example.com', 'Ann', first!.token, second!.token, recent![0].id];
    const found = () => {
      const places = [
        TestBed.inject(State).value,
        TestBed.inject(ResponseCache),
        { ...localStorage },
        { ...sessionStorage },
      ];
      const texts = textsIn(places);
      return hers.filter((text) => texts.includes(text));
    };
    expect(found()).toEqual(hers);
    await actions.userLoggedOut();
    expect(found()).toEqual([]);
    expect(now()).toMatchObject({ riddleInTheDark: 'encrypted address', basket: null, authentication: null });

    await signIn(actions, 'empty@example.com');
    await loadLists(actions);
    const lists = [
      'recent',
      'favoriteOrders',
      'savedProducts',
      'addresses',
      'billingAccounts',
      'favoriteLocations',
    ] as const;
    for (const list of lists) expect(now()[list], list).toEqual([]);
  });
});

/** Returns all texts in a value. Visits each record once, because menus contain circular references. */
function textsIn(value: unknown, seen = new Set<unknown>()): string {
  if (typeof value !== 'object' || value === null) return String(value);
  if (seen.has(value)) return '';
  seen.add(value);
  const parts = value instanceof Map ? [...value.entries()] : Object.entries(value);
  return parts.map(([key, part]) => `${key}:${textsIn(part, seen)}`).join('\n');
}
