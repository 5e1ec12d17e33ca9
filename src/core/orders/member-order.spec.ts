import { Location } from '@angular/common';
import { Component, inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { Answers, facadeWith, member, offline, restaurant } from '../facade/facade-fixture';
import { Order } from '../models/order.model';
import { SeoService } from '../shell/seo.service';
import { CoreOrderDetailsComponent } from './core-order-details.component';
import { RecentOrderCardBase } from './recent-order-card.base';

@Component({ template: '' })
class CardComponent extends RecentOrderCardBase {}

const place = restaurant(101);
const placed = (data: object = {}) => new Order({ id: 'o1', vendorid: 101, restaurant: place, ...data } as object);

function setUp(answers: Answers = {}) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Router, useValue: { url: '/order/recent', navigateByUrl: async () => true } },
      { provide: ActivatedRoute, useValue: { paramMap: of(convertToParamMap({ id: 'o1' })) } },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
    ],
  });
  const facade = facadeWith({ favoriteOrders: [], recent: [], ...answers });
  facade.dispatch('AUTHENTICATE', member());
  return facade;
}

describe('the card of an order', () => {
  const show = () => {
    const bindings = [inputBinding('order', () => placed()), inputBinding('selectedLocation', () => place)];
    return TestBed.createComponent(CardComponent, { bindings }).componentInstance;
  };

  test('changes the heart of the restaurant at once, and resets it after a failure', async () => {
    const { alerts } = setUp({ addFavoriteLocation: offline() });
    const card = show();
    const change = card.toggleFavoriteLocaton(place);
    expect(card.locationFavorited()).toBe(true);
    await change;
    expect([card.locationFavorited(), alerts().length]).toEqual([false, 1]);
  });

  test.each([
    ['done', placed({ status: 'Canceled' }), true, 1, 1],
    ['declined by the guest', placed(), false, 0, 1],
    ['refused', offline(), true, 0, 2],
  ])('handles a cancellation that was %s', async (_, cancelOrder, isSure, told, alerts) => {
    const facade = setUp({ cancelOrder });
    const card = show();
    const cancelled = vi.fn();
    card.cancelled.subscribe(cancelled);
    const change = card.cancelOrder(placed());
    facade.answer(isSure);
    await change;
    expect([cancelled.mock.calls.length, facade.alerts().length]).toEqual([told, alerts]);
  });
});

test('an order in the browser history opens only for the member who viewed it, but its URL works for guests', async () => {
  const { dispatch } = setUp({ order: placed() });
  dispatch('AUTHENTICATE', member({ userguid: 'ann' }));
  const went = vi.spyOn(TestBed.inject(Router), 'navigateByUrl');
  const open = async () => {
    const page = TestBed.createComponent(CoreOrderDetailsComponent).componentInstance;
    page.ionViewWillEnter();
    await vi.waitFor(() => expect(page.loading.isRunning()).toBe(false));
    return page;
  };
  const page = await open();
  expect(page.order()?.id).toBe('o1');
  dispatch('AUTHENTICATE', null);
  expect([page.order(), went.mock.calls.length]).toEqual([null, 1]);
  page.ionViewWillLeave();

  const back = await open();
  expect([back.order(), went.mock.calls.length]).toEqual([null, 2]);
  back.ionViewWillLeave();

  TestBed.inject(Location).go('/order/recent/order-details/o1');
  expect((await open()).order()?.id).toBe('o1');
  expect(went).toHaveBeenCalledTimes(2);
});

test('the details load the order in the URL, and can retry after a failure', async () => {
  let answer: unknown = offline();
  setUp({ order: () => answer });
  const details = TestBed.createComponent(CoreOrderDetailsComponent).componentInstance;
  details.ionViewWillEnter();
  await vi.waitFor(() => expect(details.loading.hasFailed()).toBe(true));

  answer = placed({ deliverymode: 'delivery' });
  details.loading.repeat();
  await vi.waitFor(() => expect(details.loading.isRunning()).toBe(false));
  expect([details.loading.hasFailed(), details.selectedLocation(), details.deliveryModeTimeMessage()]).toEqual([
    ...[false, place, 'Delivery time:'],
  ]);
});
