import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, provideRouter, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { Answers, basketAt, facadeWith, member, offline, restaurant } from '../facade/facade-fixture';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { OptionGroup } from '../models/option-group.model';
import { ProductPageBase } from './product-page.base';

@Component({ template: '' })
class PageComponent extends ProductPageBase {}

const menu = () => {
  const products = [
    { id: 1, name: 'Classic', cost: 5 },
    { id: 2, name: 'Bacon', cost: 6 },
  ];
  return new Menu({ id: 1, categories: [{ id: 1, name: 'Burgers', products }] } as object);
};
const place = () => restaurant(101, { slug: 'main', name: 'Main', menu: menu() });
const toppings = () =>
  new OptionGroup({ id: 3, description: 'Toppings', options: [{ id: 4, name: 'Cheddar', cost: 1, maxcalories: 90 }] });

function open(product: string, answers: Answers = {}, category = 'burgers') {
  const params = new BehaviorSubject<Record<string, string>>({ slug: 'main', category, product });
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), provideRouter([]), { provide: ActivatedRoute, useValue: { params } }],
  });
  const facade = facadeWith({ location: place, menu, modifier: () => [toppings()], ...answers });
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  const page = TestBed.createComponent(PageComponent).componentInstance;
  return { ...facade, params, page, navigate };
}

test('keeps its form and choices until product or line changes', async () => {
  const { page, params, sent, dispatch } = open('classic');
  const line = new BasketProduct({ id: 7, productId: 1, quantity: 3, choices: [{ optionid: 4, quantity: 1 }] });
  dispatch('SET_LOCATION', place());
  dispatch('SET_BASKET', basketAt(101, { products: [line] }));
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(page.productForm()).toBeTruthy());
  const form = page.productForm()!;
  form.productFormGroup.controls.modifiers.controls[0].controls.options.controls[0].patchValue({ selected: true });
  form.productFormGroup.patchValue({ quantity: 2 });
  expect(page.cost()).toBe(12);

  dispatch('SET_LOCATION', place());
  page.ionViewDidLeave();
  dispatch('SET_LOCATION', place());
  page.ionViewWillEnter();
  expect(page.productForm()).toBe(form);
  expect(page.cost()).toBe(12);

  params.next({ ...params.value, basketProductId: '7' });
  await vi.waitFor(() => expect(page.productForm()).not.toBe(form));
  expect(page.editingItem()?.id).toBe(7);
  expect(page.cost()).toBe(18);
  params.next({ ...params.value, product: 'bacon', basketProductId: '8' });
  await vi.waitFor(() => expect(page.productForm()?.categoryProduct.id).toBe(2));
  expect(page.editingItem()).toBeNull();
  expect(sent).toEqual(['modifier', 'modifier', 'modifier']);
});

test('after Back, shows the edited line as it is now, but keeps unsaved choices if it is unchanged', async () => {
  const [line, changed] = [1, 3].map((quantity) => new BasketProduct({ id: 7, productId: 1, quantity }));
  let confirm!: (basket: Basket) => void;
  const updateInBasket = () => new Promise<Basket>((resolve) => (confirm = resolve));
  const { page, params, actions, dispatch } = open('classic', { updateInBasket });
  params.next({ ...params.value, basketProductId: '7' });
  dispatch('SET_LOCATION', place());
  dispatch('SET_BASKET', basketAt(101, { products: [line] }));
  const quantity = () => page.selectedLocation() && page.productForm()?.productFormGroup.value.quantity;
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(quantity()).toBe(1));

  const goBack = () => {
    page.ionViewDidLeave();
    page.ionViewWillEnter();
  };
  page.productForm()!.productFormGroup.patchValue({ quantity: 2 });
  goBack();
  await actions.knownBasket();
  expect(quantity()).toBe(2);

  const change = actions.updateInBasket([changed]);
  goBack();
  await vi.waitFor(() => expect(confirm).toBeDefined());
  expect(quantity()).toBeNull();
  confirm(basketAt(101, { products: [changed] }));
  await change;
  await vi.waitFor(() => expect(quantity()).toBe(3));

  dispatch('SET_BASKET', basketAt(101));
  goBack();
  await vi.waitFor(() => expect(page.basketProduct()).toBeNull());
  expect(quantity()).toBe(1);
});

test('hides the form until the bag has returned from another restaurant', async () => {
  const { page, dispatch } = open('classic', { transfer: () => basketAt(101) });
  dispatch('SET_LOCATION', place());
  dispatch('SET_BASKET', basketAt(101));
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(page.productForm()).toBeTruthy());
  const form = page.productForm();

  page.ionViewDidLeave();
  dispatch('SET_BASKET', basketAt(102));
  page.ionViewWillEnter();
  expect(page.selectedLocation()).toBeNull();
  await vi.waitFor(() => expect(page.selectedLocation()?.id).toBe(101));
  expect(page.productForm()).toBe(form);
});

test.each<[string, Parameters<typeof open>, unknown[]]>([
  ['no such restaurant', ['classic', { location: () => undefined }], ['/order']],
  ['a restaurant that fails to load', ['classic', { location: offline }], ['/']],
  ['no such category', ['classic', {}, 'pizza'], ['/location', 'main', 'menu']],
])('opens another page after "%s", and Back doesn’t return here', async (_, args, route) => {
  const { page, navigate } = open(...args);
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledExactlyOnceWith(route, { replaceUrl: true }));
  expect(page.productForm()).toBeNull();
});

test('reports a missing product, then opens the menu', async () => {
  const { page, now, navigate } = open('triple');
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(now().openAlert).toBe(true));
  now().alertContent!.callback!(false);
  await Promise.resolve();
  expect(navigate).toHaveBeenCalledExactlyOnceWith(['/location', 'main', 'menu'], { replaceUrl: true });
});

test('can load options again after a failure', async () => {
  const answers = [offline(), [toppings()]];
  const { page, dispatch } = open('classic', { modifier: () => answers.shift() });
  dispatch('SET_LOCATION', place());
  dispatch('SET_BASKET', basketAt(101));
  page.ionViewWillEnter();
  const load = page['optionsLoad'];
  await vi.waitFor(() => expect(load.hasFailed()).toBe(true));
  load.repeat();
  await vi.waitFor(() => expect(page.productForm()).toBeTruthy());
});

test('reloads a member’s orders after a pull, without waiting for them', async () => {
  const { page, sent, dispatch } = open('classic', { favoriteOrders: offline });
  const complete = vi.fn();
  page.doRefresh({ complete });
  expect(sent).toEqual([]);
  dispatch('AUTHENTICATE', member());
  page.doRefresh({ complete });
  expect(complete).toHaveBeenCalledTimes(2);
  await vi.waitFor(() => expect(sent).toEqual(['favoriteOrders', 'recent']));
});
