import { TestBed } from '@angular/core/testing';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { OrderOrigin } from '../models/order-origin';
import { EventStateActions } from './event-state-actions.service';
import { EventStateSelectors } from './event-state-selectors.service';
import { AccountLoginEvent, CartViewedEvent, OrderCancelledEvent, StartOrderEvent } from './event.models';
import { launchStore } from './store-fixture';

function setUp() {
  launchStore();
  return { report: TestBed.inject(EventStateActions), events: TestBed.inject(EventStateSelectors) };
}

test('emits two equal events, but the same event only once', () => {
  const { report, events } = setUp();
  const told: unknown[] = [];
  events.accountLogin.subscribe((event) => told.push(event));
  const login = () => new AccountLoginEvent({ type: 'email', success: true });
  const second = login();
  report.accountLogin(login());
  report.accountLogin(second);
  report.accountLogin(second);
  expect(told).toHaveLength(3);
  expect(told[0]).toBeUndefined();
});

test('stores each event in its own field', () => {
  const { report, events } = setUp();
  const cancelled = new OrderCancelledEvent({ orderResponse: { id: 'o1' } });
  report.cancel(cancelled);
  report.productImpression([]);
  report.setRWGToken('token');
  report.setRWGToken(null);
  expect(events.now()).toEqual({ orderCancelled: cancelled, productImpressions: [], rwgToken: null });
});

test('converts an event’s records to models, and keeps existing models', () => {
  const order = new Basket({ id: 'b1' });
  expect(new StartOrderEvent({ order, origin: OrderOrigin.NEW }).order).toBe(order);
  const { products } = new CartViewedEvent({ products: [{ basketProduct: { productId: 5 } }] });
  expect(products[0].basketProduct).toBeInstanceOf(BasketProduct);
  expect(products[0].categoryProduct).toBeUndefined();
});
