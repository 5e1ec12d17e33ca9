/*
 * Checks that the offer of a link survives the detours before it can be applied.
 * `BasketRequiredGuard` stores it when there is no basket, and `pendingOfferGuard` sends a member
 * back until an attempt is marked. The tests change the state with `dispatch` and share the offer
 * through `PendingOfferService`.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, convertToParamMap, provideRouter } from '@angular/router';
import { basketAt, facadeWith, member } from '../../core/facade/facade-fixture';
import { BasketRequiredGuard } from './basket-required.guard';
import { pendingOfferGuard } from './pending-offer.guard';
import { PendingOfferService } from './pending-offer.service';

type Address = Parameters<typeof pendingOfferGuard>;

beforeEach(() => {
  // The route matches every path, so any redirect of the guards finds a target.
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
});

test('keeps the offer of a link until there is a basket, whose items then count as added for the offer', () => {
  const { dispatch } = facadeWith();
  const [paramMap, queryParamMap] = [convertToParamMap({}), convertToParamMap({ rewardFlowId: '510' })];
  const link = { paramMap, queryParamMap } as ActivatedRouteSnapshot;
  expect(TestBed.inject(BasketRequiredGuard).canActivate(link)).toBe(false);
  const pending = TestBed.inject(PendingOfferService);
  expect(pending.offerToApply()).toMatchObject({ id: '510' });
  dispatch('SET_BASKET', basketAt(101, { products: [{ id: 1 }] }));
  pending.markAttempt('510');
  // The offer began before there was a basket, so product 1 isn't counted as an earlier line.
  expect(pending.linesBeforeRequest('510')).toEqual([]);
});

test('a guest who signs in at the checkout returns to the bag once, to apply the offer', () => {
  const { dispatch } = facadeWith();
  // Functional guards can call `inject` only inside an injection context.
  const mayGo = () => TestBed.runInInjectionContext(() => pendingOfferGuard(...([] as unknown as Address)));
  const pending = TestBed.inject(PendingOfferService);
  dispatch('SET_BASKET', basketAt(101));
  pending.begin({ id: '510' });
  const asGuest = mayGo();
  dispatch('AUTHENTICATE', member());
  const asMember = mayGo();
  pending.markAttempt('510');
  expect([asGuest, asMember, mayGo()]).toEqual([true, false, true]);
});
