/*
 * Compares option forms with the basket on a local test platform: the price in the form must be
 * the price on the line, and a line that is opened again must keep its choices. Each row of the
 * table names a product, the taps, the cost of one, its base and maximum calories, and the options
 * expected on the line. `choose` plays the taps directly on the form groups, without any page, and
 * `told` turns a line into text that can be compared.
 */
import { TestBed } from '@angular/core/testing';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { ProductForm } from '../../../core/product/product-form';
import { OptionFormGroup } from '../../../core/product/product-form-groups';
import { ProductService } from '../../../core/shell/product.service';
import { startPlatform, TestPlatform } from '../../../core/util/local-platform-fixture';
import { openApp, TestApp } from '../../facade/app-fixture';
import { CustomProductFormService } from './custom-product-form.service';

let platform: TestPlatform;
let app: TestApp;

// The platform is started once for the file. Each test opens its own app and creates its own
// basket, so the lines of one test don't count in the next.
beforeAll(async () => {
  platform = await startPlatform();
});
beforeEach(async () => {
  app = openApp(platform);
  await app.actions.createBasket(101);
});
// `platform` is still undefined if the start has failed, and the `?.` keeps that first error from
// being followed by a second one.
afterAll(() => platform?.stop());

/**
 * With `line`, the form opens to edit that line of the basket; without it, to add the product.
 */
async function openForm(name: string, line?: BasketProduct): Promise<ProductForm> {
  const { selectedLocation, selectedMenu } = app.now();
  const product = ProductService.findProductByProperty('name', name, selectedMenu)!;
  const groups = await app.actions.getModifiers(selectedLocation, product, { store: false });
  return TestBed.inject(CustomProductFormService).productForm(product, groups, {
    register: true,
    basketProduct: line,
    menu: selectedMenu,
  });
}

/** "Large/Iced Tea" taps the option Iced Tea below the option Large, "Beef Patty=2" sets a quantity. */
function choose(form: ProductForm, step: string) {
  const [path, quantity] = step.split('=');
  let groups = form.productFormGroup.controls.modifiers.controls;
  let option!: OptionFormGroup;
  // Goes one level down for each name. "Large/Iced Tea/Sweet" finds Large in the product's groups,
  // Iced Tea in the groups of Large and Sweet in those of Iced Tea, and only Sweet is changed. The
  // first match in a level wins, so names should be unique there.
  for (const name of path.split('/')) {
    option = groups.flatMap(({ controls }) => controls.options.controls).find(({ value }) => value.name === name)!;
    groups = option.controls.modifiers.controls;
  }
  // A step without a quantity flips the option, so naming a preselected one such as Lettuce
  // removes it.
  if (quantity) option.patchValue({ quantity: Number(quantity) });
  else option.patchValue({ selected: !option.value.selected });
}

/** The options of a line, with a dot for each nesting level. */
const told = ({ choices }: BasketProduct) =>
  choices.map(({ name, quantity, indent }) => `${'.'.repeat(indent!)}${name}${quantity! > 1 ? ` x${quantity}` : ''}`);

/**
 * The preselected options, since the first row makes no taps.
 */
const AS_IT_COMES = 'Sesame Bun, Aged Cheddar, Maple Mustard, Lettuce, Tomato';

// Some rows show how places are filled. In the Half & Half Fries, Onion Rings alone count twice,
// and together with Golden Nuggets each counts once. In the Sampler for Five, three options become
// 2 + 2 + 1.
test.each([
  ['Maple Classic', '', 6.49, [950, 950], AS_IT_COMES],
  ['Maple Classic', 'Lettuce, Tomato, Aged Cheddar', 6.49, [830, 830], 'Sesame Bun, Maple Mustard'],
  [
    'Maple Classic',
    'Toasted Brioche, Smoked Gouda, Maple Bacon, Maple Bacon/Extra Crispy, Avocado',
    10.39,
    [1140, 1140],
    'Toasted Brioche, Smoked Gouda, Maple Mustard, Avocado, Lettuce, Tomato, Maple Bacon, .Extra Crispy',
  ],
  [
    'Maple Classic Combo',
    'Large, Large/Onion Rings, Large/Iced Tea, Large/Iced Tea/Sweet, Large/Tomato',
    12.09,
    [1395, 2405],
    'Large, .Onion Rings, .Iced Tea, ..Sweet, .Lettuce',
  ],
  [
    'Triple Timber',
    'Beef Patty=2, Bacon Strip',
    15.89,
    [1885, 1885],
    'Sesame Bun, Beef Patty x2, Bacon Strip, Maple Mustard, Lettuce, Tomato',
  ],
  [
    'Cheddar Melt Chicken',
    'Toasted in Maple Butter',
    8.29,
    [840, 840],
    'Toasted in Maple Butter, .Butter, Garlic Mayo, .Portion, ..Regular',
  ],
  ['Tender Plate', 'Onion Rings, Onion Rings/Little Salad', 11.39, [1140, 1960], 'Onion Rings, .Little Salad'],
  ['Golden Nuggets', 'Cheddar Dip', 4.79, [490, 490], 'Hot Honey, Smoky Ketchup, Cheddar Dip'],
  ['Half & Half Fries', 'Onion Rings', 4.59, [410, 410], 'Onion Rings x2'],
  ['Half & Half Fries', 'Onion Rings, Golden Nuggets', 4.89, [355, 355], 'Onion Rings, Golden Nuggets'],
  ['Twin Bowl', 'Harvest Greens, Avocado & Lemon', 10.29, [690, 910], 'Harvest Greens, Avocado & Lemon'],
  [
    'Sampler for Five',
    'Onion Rings, Golden Nuggets, Sweet Corn',
    16.79,
    [2920, 3620],
    'Onion Rings x2, Golden Nuggets x2, Sweet Corn',
  ],
  [
    'Garden Bowl',
    'Warm Grains, Warm Grains/Wild Rice, Warm Grains/Wild Rice/Maple Butter',
    8.39,
    [450, 830],
    'Warm Grains, .Wild Rice, ..Maple Butter, Fresh Batch',
  ],
  ['Maple Harvest Salad', 'Buttermilk Ranch, Lemon & Oil', 7.49, [390, 390], 'Lemon & Oil'],
])(
  '%s with "%s" costs %f in the form and in the basket, and can be edited with the same choices',
  async (name, steps, cost, calories, line) => {
    const form = await openForm(name);
    // Splitting an empty text would give one empty step, and `choose` would find no option for it.
    for (const step of steps ? steps.split(', ') : []) choose(form, step);
    expect(form.isAddable()).toBe(true);
    const [baseCalories, maxCalories] = calories;
    expect(await form.calculateCostAndCalories()).toEqual({ cost, baseCalories, maxCalories });

    // Raised only after the cost was compared, because `cost` is for one. For the first row the
    // line must then come to 2 × 6.49 = 12.98.
    form.productFormGroup.patchValue({ quantity: 2 });
    await form.addToBag();
    const [added] = app.now().basket!.products;
    expect(told(added).join(', ')).toBe(line);
    expect(added.totalcost).toBeCloseTo(2 * cost);

    const edited = await openForm(name, added);
    edited.productFormGroup.patchValue({ quantity: 3 });
    await edited.addToBag();
    // An array in `toMatchObject` must also have the same length, so this proves that editing
    // changed the line and didn't add a second one.
    expect(app.now().basket!.products).toMatchObject([{ id: added.id, quantity: 3 }]);
    expect(told(app.now().basket!.products[0]).join(', ')).toBe(line);
  },
);

test('adds a product’s companions only once', async () => {
  const names = () => app.now().basket!.products.map(({ name, quantity }) => `${quantity} ${name}`);
  await (await openForm('Crispy Tenders')).addToBag();
  expect(names()).toEqual(['1 Crispy Tenders', '1 Hot Honey']);
  // The second order gets its own line, while Hot Honey stays at one.
  await (await openForm('Crispy Tenders')).addToBag();
  expect(names()).toEqual(['1 Crispy Tenders', '1 Hot Honey', '1 Crispy Tenders']);
});
