import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Store, provideStore } from '@ngrx/store';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { Basket } from '../../core/models/basket.model';
import { User } from '../../core/models/user.model';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppStateActionType as Type } from '../../core/state/app-state';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { rootReducers } from '../../core/state/root.reducers';
import { CustomNavbarComponent } from './custom-navbar.component';

@Component({ template: '' })
class PageComponent {}

const ann = () => new User({ firstName: 'Ann', zipCode: '43055' });
const basket = (...quantities: number[]) =>
  new Basket({ id: 'b1', products: quantities.map((quantity, id) => ({ id, quantity })) });

/** The header at this address, on a computer. */
async function setUp(address = '/', settings: Partial<typeof CoreEnvironment> = {}) {
  Object.assign(CoreEnvironment, { supportsAPIv5: true, guestOnly: false, apiClientId: 'mapleys' }, settings);
  const openAlertModalWith = vi.fn();
  const dispatch = (type: string, payload: unknown) => TestBed.inject(Store).dispatch({ type, payload });
  const actions = {
    openAlertModalWith,
    setRedirect: (redirect: unknown) => dispatch(Type.SET_REDIRECT, redirect),
    userLoggedOut: vi.fn(async () => dispatch(Type.AUTHENTICATE, null)),
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      provideRouter(['account', '**'].map((path) => ({ path, component: PageComponent }))),
      { provide: AppStateActions, useValue: actions },
      { provide: NativeShellService, useValue: {} },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  return { actions, dispatch, router, answer: (yes: boolean) => openAlertModalWith.mock.lastCall?.[7](yes) };
}

function draw() {
  const fixture = TestBed.createComponent(CustomNavbarComponent);
  const element: HTMLElement = fixture.nativeElement;
  const texts = () =>
    [...element.querySelectorAll('.account, .pill, .counter:not(.gone)')].map((part) => part.textContent?.trim());
  return { fixture, element, texts };
}

test.each([
  { who: 'a guest', shows: ['Sign In'] },
  { who: 'a member', isMember: true, shows: ['Hi, Ann'] },
  { who: 'a guest with an empty basket', products: [], shows: ['Sign In'] },
  { who: 'a member with a full basket', isMember: true, products: [2, 3], shows: ['Hi, Ann', '5'] },
  { who: 'anybody where nobody signs in', guestOnly: true, products: [1], shows: ['1'] },
])('$who sees $shows', async ({ isMember, products, guestOnly, shows }) => {
  const { dispatch } = await setUp('/', { guestOnly });
  const { fixture, texts } = draw();
  if (isMember) dispatch(Type.AUTHENTICATE, ann());
  if (products) dispatch(Type.SET_BASKET, basket(...products));
  await fixture.whenStable();
  expect(texts()).toEqual(shows);
});

test('signing out asks first, then leads to the start with the menu closed', async () => {
  const { actions, dispatch, router, answer } = await setUp('/order/recent');
  const menu = TestBed.inject(LocalAppStateSelectors).now;
  dispatch(Type.AUTHENTICATE, ann());
  const { element } = draw();
  TestBed.inject(LocalAppStateActions).setMobileMenuOpen(true);
  const logOut = await vi.waitUntil(() =>
    [...element.querySelectorAll('button')].find((button) => button.textContent?.includes('Log Out')),
  );

  logOut.click();
  await answer(false);
  expect(actions.userLoggedOut).not.toHaveBeenCalled();
  expect(menu().navFlyoutOpen).toBe(true);

  logOut.click();
  await answer(true);
  expect(actions.userLoggedOut).toHaveBeenCalledOnce();
  expect(router.url).toBe('/');
  expect(menu().navFlyoutOpen).toBe(false);
});

test('a member stays on the rewards page; signed out elsewhere, she is led back to where she was before', async () => {
  const { dispatch, router } = await setUp('/rewards');
  dispatch(Type.AUTHENTICATE, ann());
  dispatch(Type.SET_REDIRECT, '/location/main-st/menu');
  const { fixture } = draw();
  await fixture.whenStable();
  expect(router.url).toBe('/rewards');

  dispatch(Type.AUTHENTICATE, null);
  await fixture.whenStable();
  expect(router.url).toBe('/location/main-st/menu');
});
