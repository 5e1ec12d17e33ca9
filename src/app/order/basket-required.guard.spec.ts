import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, convertToParamMap, provideRouter } from '@angular/router';
import { basketAt, facadeWith, member } from '../../core/facade/facade-fixture';
import { BasketRequiredGuard } from './basket-required.guard';
import { pendingOfferGuard } from './pending-offer.guard';
import { PendingOfferService } from './pending-offer.service';

type Address = Parameters<typeof pendingOfferGuard>;

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
});

test('a link to an offer is kept until there is a bag', () => {
  facadeWith();
  const [paramMap, queryParamMap] = [convertToParamMap({}), convertToParamMap({ offerParam: 'ten-off' })];
  const link = { paramMap, queryParamMap } as ActivatedRouteSnapshot;
  expect(TestBed.inject(BasketRequiredGuard).canActivate(link)).toBe(false);
  expect(TestBed.inject(PendingOfferService).due()).toMatchObject({ keyword: 'ten-off' });
});

test('a guest who signs in at the checkout for an offer goes back to the bag, once', () => {
  const { dispatch } = facadeWith();
  const mayGo = () => TestBed.runInInjectionContext(() => pendingOfferGuard(...([] as unknown as Address)));
  const pending = TestBed.inject(PendingOfferService);
  dispatch('SET_BASKET', basketAt(101));
  pending.begin({ id: '510' });
  const asGuest = mayGo();
  dispatch('AUTHENTICATE', member());
  const asMember = mayGo();
  pending.beginTry('510');
  expect([asGuest, asMember, mayGo()]).toEqual([true, false, true]);
});
