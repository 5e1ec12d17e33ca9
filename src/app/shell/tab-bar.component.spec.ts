import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { basketAt, facadeWith, member, restaurant } from '../../core/facade/facade-fixture';
import { Category } from '../../core/models/category.model';
import { Menu } from '../../core/models/menu.model';
import { NO_HEADER } from '../../core/shell/no-header';
import { RemoteConfigService } from '../../core/shell/remote-config.service';
import { AppStateActionType as Type } from '../../core/state/app-state';
import { screenOf } from '../../core/util/screen-fixture';
import { TabBarComponent } from './tab-bar.component';

@Component({ template: '' })
class Page {}

async function start({ isMember = false, hasCode = true, zipCodes = ['45402'], noHeader = '' } = {}) {
  const remoteConfig = { isInStoreLoyaltyEnabled: async () => hasCode };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: Page }]),
      { provide: RemoteConfigService, useValue: remoteConfig },
      { provide: NO_HEADER, useValue: noHeader },
    ],
  });
  const { dispatch } = facadeWith();
  if (isMember) dispatch(Type.AUTHENTICATE, member({ zipCode: '45402' }));
  dispatch('QUALIFYING_LOYALTY_ZIPCODES', zipCodes);
  const fixture = TestBed.createComponent(TabBarComponent);
  const router = TestBed.inject(Router);
  const screen = screenOf(fixture);
  const tabs = () => [...screen.element.querySelectorAll('nav > *')];
  const settle = () => vi.waitFor(() => expect(router.currentNavigation()).toBeNull()).then(() => fixture.whenStable());
  /** The labels, with a star before the selected one. */
  const labels = () =>
    tabs()
      .map((tab) => (tab.ariaCurrent ? '*' : '') + tab.textContent.trim())
      .join(' ');
  const tap = async (label: string) => {
    await screen.settle();
    await screen.tap(label);
    await settle();
    return router.url;
  };
  const open = async (address: string) => {
    await router.navigateByUrl(address);
    await settle();
  };
  await settle();
  return { dispatch, labels, open, tap };
}

test.each([
  { who: 'a guest', isMember: false, hasCode: true, list: 'Home *Order Account' },
  { who: 'a member', isMember: true, hasCode: true, list: 'Home My Code *Order Rewards Account' },
  { who: 'a member without code', isMember: true, hasCode: false, list: 'Home *Order Rewards Account' },
  { who: 'a member outside the program', isMember: true, zipCodes: ['60601'], list: 'Home *Order Account' },
  { who: 'a guest in the frame of another app', noHeader: 'true', list: 'Home *Order' },
])('$who has the tabs "$list"', async ({ list, ...who }) => {
  const { labels } = await start(who);
  expect(labels()).toBe(list);
});

test('selects the tab of the page, and "Account" while the drawer is open', async () => {
  const { labels, open, tap } = await start({ isMember: true });
  await open('/rewards/check-in-store');
  expect(labels()).toBe('Home *My Code Order Rewards Account');
  expect(await tap('Account')).toBe('/rewards/check-in-store');
  expect(labels()).toBe('Home My Code Order Rewards *Account');
  expect(await tap('Rewards')).toBe('/rewards');
  expect(labels()).toBe('Home My Code Order *Rewards Account');
  expect(await tap('Home')).toBe('/order/recent');
  expect(labels()).toBe('*Home My Code Order Rewards Account');
  await open('/order/my-bag');
  expect(labels()).toBe('Home My Code *Order Rewards Account');
  await open('/account/settings');
  expect(labels()).toBe('Home My Code Order Rewards *Account');
  await open('/'); // the finder
  expect(labels()).toBe('Home My Code *Order Rewards Account');
});

test('the order tab opens the menu of the current order, but not right after the order was placed', async () => {
  const { dispatch, open, tap } = await start();
  expect(await tap('Order')).toBe('/location');
  const ended = [{ key: 'availability', value: '{"endTime":"00:00"}' }];
  const breakfast = { name: 'Breakfast', metadata: ended, products: [{ id: 1 }] };
  const menu = new Menu({ categories: [breakfast, { name: 'Burgers' }] as unknown as Category[] });
  dispatch(Type.SET_BASKET, basketAt(1, { restaurant: restaurant(1, { slug: 'main-st', menu }) }));
  expect(await tap('Order')).toBe('/location/main-st/menu/burgers');
  await open('/order/confirmation');
  expect(await tap('Order')).toBe('/location');
});
