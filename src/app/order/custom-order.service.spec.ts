import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { basketAt, facadeWith, member, refusal } from '../../core/facade/facade-fixture';
import { FavoriteOrder } from '../../core/models/favorite-order.model';
import { Order } from '../../core/models/order.model';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { RadarService } from '../shared/arrival/radar.service';
import { CustomOrderService } from './custom-order.service';

const order = new Order({ id: 'o1', vendorid: 101 });
const lunch = new FavoriteOrder({ id: 1, name: 'Lunch', vendorid: 101 });

function setUp(url: string, addFavoriteOrder: unknown) {
  const reports: unknown[][] = [];
  const report = (...args: unknown[]) => reports.push(args);
  const use = (provide: unknown, useValue: object) => ({ provide, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      use(Router, { url }),
      use(MParticleService, { sendFavoriteOrderToMP: report }),
      use(CustomAnalyticsService, { favoriteEvent: report }),
    ],
  });
  let favorites: FavoriteOrder[] = [];
  const facade = facadeWith({
    createBasketFromOrder: basketAt(101),
    favoriteOrders: () => favorites,
    addFavoriteOrder: () => {
      if (Array.isArray(addFavoriteOrder)) favorites = addFavoriteOrder;
      return addFavoriteOrder;
    },
  });
  facade.dispatch('AUTHENTICATE', member());
  facade.dispatch('SET_FAVORITE_NAME', 'Lunch');
  return { ...facade, reports, orders: TestBed.inject(CustomOrderService) };
}

test.each([
  ['/order/confirmation', 'Confirmation page'],
  ['/order/recent', 'Recent order page'],
])('reports a favourite of %s once after it was added, and once after it was removed', async (url, page) => {
  const { orders, reports, answer } = setUp(url, [lunch]);
  const favorite = await orders.addToFavorite(order);
  const added = [
    [lunch, true, 'Lunch'],
    ['favorite_add', 'Lunch', 'order', page],
  ];
  expect(reports).toEqual(added);

  const kept = orders.deleteFavoriteOrder(favorite);
  answer(false);
  await kept;
  expect(reports).toEqual(added);

  const gone = orders.deleteFavoriteOrder(favorite);
  answer(true);
  await gone;
  expect(reports.slice(2)).toEqual([
    [lunch, false, 'Lunch'],
    ['favorite_remove', 'Lunch', 'order', page],
  ]);
});

test.each([
  ['77', 1],
  ['78', 0],
])('cancelling order %s ends the trip to order 77 %s times', async (oloid, ends) => {
  const { actions, orders, answer } = setUp('/order/recent', [lunch]);
  vi.spyOn(actions, 'cancelRecentOrder').mockResolvedValue(order);
  const trips = TestBed.inject(RadarService);
  const cancelTrip = vi.spyOn(trips, 'cancelTrip').mockResolvedValue();
  Object.assign(trips, { tripInProgress: true, currentTripID: '77' });
  const cancelled = orders.cancelOrder(new Order({ id: 'o1', oloid }));
  answer(true);
  expect(await cancelled).toBe(true);
  expect(cancelTrip).toHaveBeenCalledTimes(ends);
});

test.each([
  ['Shake is currently unavailable.', 'are not able to be favorited at this time: Shake'],
  ['This name cannot be used.', 'This name cannot be used.'],
])('a favourite refused with "%s" is shown once to the guest, and not reported', async (message, told) => {
  const { orders, reports, alerts } = setUp('', refusal(202, message));
  await expect(orders.addToFavorite(order)).rejects.toBeTruthy();
  expect(alerts().map(({ description }) => String(description))).toEqual([expect.stringContaining(told)]);
  expect(reports).toEqual([]);
});
