import { HttpErrorResponse } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, Params, provideRouter, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { basketAt, facadeWith, offline, refusal, restaurant } from '../facade/facade-fixture';
import { BasketProduct } from '../models/basket-product.model';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { ProductDetailBase } from './product-detail.base';

@Component({ template: '' })
class LayoutComponent extends ProductDetailBase {}

function draw(inputs: object = {}, query: Params = {}) {
  const availability = { itemAvailableNow: vi.fn(async () => true), lastItemAdded: null };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provideRouter([]),
      { provide: AvailabilityService, useValue: availability },
      { provide: ActivatedRoute, useValue: { snapshot: { queryParamMap: convertToParamMap(query) } } },
    ],
  });
  const { now, dispatch } = facadeWith();
  dispatch('SET_BASKET', basketAt(101, { deliverymode: 'delivery' }));
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  const addToBag = vi.fn<() => Promise<void>>(async () => undefined);
  const fixture = TestBed.createComponent(LayoutComponent);
  const given = {
    productForm: { addToBag, hasNestedCustomErrors: () => false, productFormGroup: { value: { modifiers: [] } } },
    selectedLocation: restaurant(101, { slug: 'main' }),
    selectedMenu: new Menu(),
    categoryProduct: new Product({ id: 1, name: 'Classic' }),
    ...inputs,
  };
  for (const [name, value] of Object.entries(given)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  return { layout: fixture.componentInstance, fixture, addToBag, navigate, now, dispatch, availability };
}

test('ignores a second tap while the product is being added', async () => {
  const { layout, addToBag, navigate, availability } = draw();
  layout.addToBag();
  layout.addToBag();
  await layout.addToBasketBusy();
  expect(addToBag).toHaveBeenCalledOnce();
  expect(navigate).toHaveBeenCalledExactlyOnceWith(['/location', 'main', 'menu']);
  expect(availability.lastItemAdded).toBe('Classic');
});

test('a tap or key on the closed page adds nothing, and after a return the product can be added again', async () => {
  const { layout, fixture, addToBag, navigate } = draw();
  const page: HTMLElement = fixture.nativeElement;
  page.classList.add('ion-page');
  navigate.mockImplementation(() => TestBed.inject(Router).navigateByUrl('/?menu'));
  layout.addToBag();
  await layout.addToBasketBusy();
  page.dispatchEvent(new Event('ionViewDidLeave'));
  await fixture.whenStable();
  layout.addToBag();
  expect(addToBag).toHaveBeenCalledOnce();
  page.dispatchEvent(new Event('ionViewWillEnter'));
  await vi.waitFor(() => expect(layout.addToBasketBusy()).toBeNull());
  layout.addToBag();
  expect(addToBag).toHaveBeenCalledTimes(2);
});

test('a product can be added again if the guest stays, because the tapped page could not be opened', async () => {
  const { layout, addToBag } = draw();
  const router = TestBed.inject(Router);
  let refuse!: (mayOpen: boolean) => void;
  router.resetConfig([
    { path: 'bag', canActivate: [() => new Promise((resolve) => (refuse = resolve))], children: [] },
  ]);
  addToBag.mockImplementationOnce(async () => {
    void router.navigateByUrl('/bag');
    await vi.waitUntil(() => refuse);
  });
  layout.addToBag();
  await layout.addToBasketBusy();
  refuse(false);
  await vi.waitFor(() => expect(layout.addToBasketBusy()).toBeNull());
});

test('doesn’t navigate if the guest has left the page meanwhile', async () => {
  const { layout, addToBag, navigate } = draw();
  addToBag.mockImplementationOnce(async () => void (await TestBed.inject(Router).navigateByUrl('/?bag')));
  layout.addToBag();
  await layout.addToBasketBusy();
  expect(navigate).not.toHaveBeenCalled();
});

test('can add a product when there is no basket', () => {
  const { layout, dispatch } = draw();
  dispatch('SET_BASKET', null);
  expect(layout.canAddUpdate()).toBe(true);
});

test('focuses a missing choice instead of adding the product', () => {
  Element.prototype.scrollIntoView ??= () => undefined;
  const { layout, fixture, addToBag } = draw();
  const page: HTMLElement = fixture.nativeElement;
  page.innerHTML = '<input /><p class="incomplete" hidden><input /></p><p class="incomplete"><input /></p>';
  vi.spyOn(layout.productForm(), 'hasNestedCustomErrors').mockReturnValue(true);
  layout.addToBag();
  expect(addToBag).not.toHaveBeenCalled();
  expect(document.activeElement).toBe(page.querySelectorAll('input')[2]);
});

test('returns to the bag after a line was changed', async () => {
  const { layout, navigate } = draw({ basketProduct: new BasketProduct({ id: 7 }) });
  layout.addToBag();
  await layout.addToBasketBusy();
  expect(navigate).toHaveBeenCalledExactlyOnceWith(['/order', 'my-bag']);
});

test.each([
  ['a page opens the next step of its offer', false, 2, [['/order', 'my-bag', '505'], { queryParams: undefined }]],
  ['a modal ignores the offer', true, 1, undefined],
])('%s', async (_, modalView, lines, route) => {
  const { layout, addToBag, navigate } = draw({ modalView }, { offerId: '505', addAmount: '2' });
  layout.addToBag();
  await layout.addToBasketBusy();
  expect(addToBag).toHaveBeenCalledTimes(lines);
  expect(navigate.mock.calls).toEqual(route ? [route] : []);
});

test.each([
  ['refused lines', [{ message: 'Sold out.' }, { message: 'Too many.' }], 'Sold out.'],
  ['a flat record', { num: 206, message: 'Closed.' }, 'Closed.'],
  ['a failed request', refusal(208, 'Too small.'), 'Too small.'],
  ['no connection', offline(), 'Check your connection, then try again.'],
  ['an HTML page as response', new HttpErrorResponse({ status: 502, error: '<html>' }), 'Something went wrong'],
])('after %s, shows the reason and stays on the page', async (_, failure, message) => {
  const { layout, addToBag, navigate, now } = draw();
  addToBag.mockRejectedValueOnce(failure);
  layout.addToBag();
  await layout.addToBasketBusy();
  expect(now().alertContent?.description).toEqual([message]);
  expect(navigate).not.toHaveBeenCalled();
  expect(layout.addToBasketBusy()).toBeNull();
});

test('returns why a product isn’t available, and checks again until the page is destroyed', async () => {
  vi.useFakeTimers();
  const { layout, fixture, availability } = draw();
  expect(layout.canAddUpdate()).toBe(true);
  availability.itemAvailableNow.mockResolvedValue(false);
  await vi.advanceTimersByTimeAsync(1000);
  expect(layout.obstacle()).toBe('time');
  const product = { id: 1, name: 'Classic', unavailablehandoffmodes: ['delivery'] };
  fixture.componentRef.setInput('categoryProduct', new Product(product));
  expect(layout.obstacle()).toBe('hand-off');
  fixture.componentRef.setInput('categoryProduct', new Product({ ...product, availability: { isdisabled: true } }));
  expect(layout.obstacle()).toBe('sold-out');
  fixture.destroy();
  availability.itemAvailableNow.mockClear();
  await vi.advanceTimersByTimeAsync(5000);
  expect(availability.itemAvailableNow).not.toHaveBeenCalled();
});
