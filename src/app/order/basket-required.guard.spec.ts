import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, convertToParamMap, provideRouter } from '@angular/router';
import { basketAt, facadeWith } from '../../core/facade/facade-fixture';
import { PendingOfferService } from '../shared/offers/pending-offer.service';
import { BasketRequiredGuard } from './basket-required.guard';

test('a link to an offer is kept until there is a bag', () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const { dispatch } = facadeWith();
  const [paramMap, queryParamMap] = [convertToParamMap({}), convertToParamMap({ offerParam: 'ten-off' })];
  const link = { paramMap, queryParamMap } as ActivatedRouteSnapshot;
  expect(TestBed.inject(BasketRequiredGuard).canActivate(link)).toBe(false);
  const pending = TestBed.inject(PendingOfferService);
  expect(pending.waiting()).toBeNull();
  dispatch('SET_BASKET', basketAt(101));
  expect(pending.waiting()).toMatchObject({ keyword: 'ten-off' });
});
