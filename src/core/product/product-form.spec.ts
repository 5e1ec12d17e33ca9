/*
 * Tests how product forms apply the option rules, copy and save choices, and add a product to the
 * bag. Each test describes its groups as plain records, opens a form on them through the injected
 * service, changes options as a customer would and reads the choices back as short text such as
 * "Ale2". The app's actions and events are mocks shared by the whole file, so no test reaches a
 * real basket.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { Menu } from '../models/menu.model';
import { OptionGroup } from '../models/option-group.model';
import { Product } from '../models/product.model';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductForm } from './product-form';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';
import { ProductFormService } from './product-form.service';

type Groups = Record<string, { rules?: object; options: Record<string, object> }>;

const REQUIRED = { mandatory: true, minselects: 1, maxselects: 1 };
const DEFAULT = { isdefault: true };

/** The id of an option or group is the position of its first letter in the alphabet. */
const idOf = (name: string) => name.charCodeAt(0) - 64;

const groupsOf = (groups: Groups): OptionGroup[] =>
  Object.entries(groups).map(([description, { rules, options }]) => {
    // `more` comes last, so that a test can add or replace fields. Options of one form need
    // different first letters, because an edited line finds its choices by id.
    const records = Object.entries(options).map(([name, more]) => ({ id: idOf(name), name, cost: 0, ...more }));
    return new OptionGroup({ id: idOf(description), description, maxselects: 0, ...rules, options: records });
  });

/** A bun, optional toppings, and a drink with a required nested choice. */
const BURGER = () =>
  groupsOf({
    Bun: { rules: REQUIRED, options: { Brioche: DEFAULT, Corn: {} } },
    Toppings: { options: { Lettuce: DEFAULT, Onion: DEFAULT } },
    Meal: {
      options: { Tea: { modifiers: groupsOf({ Sweetness: { rules: REQUIRED, options: { Plain: {}, Sweet: {} } } }) } },
    },
  });

const actions = {
  addToBasket: vi.fn(),
  updateInBasket: vi.fn(),
  getModifiers: vi.fn(),
  getBasket: vi.fn(),
};
const events = { addedToBasket: vi.fn() };

beforeEach(() => {
  // Also drops results that a test has set up, so that neither call counts nor answers leak into
  // the next test.
  for (const mock of [...Object.values(actions), events.addedToBasket]) mock.mockReset();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppStateActions, useValue: actions },
      { provide: EventStateActions, useValue: events },
    ],
  });
});

const burger = (metadata: object[] = []) => new Product({ id: 1, name: 'Burger', cost: 5, metadata });

/**
 * The rules run only because of `register`. An undefined `line` or `menu` becomes null in the
 * form, which then starts as a new item.
 */
const open = (groups: OptionGroup[], line?: BasketProduct, menu?: Menu, product = burger()) =>
  TestBed.inject(ProductFormService).productForm(product, groups, { register: true, basketProduct: line, menu });

const groupAt = (form: ProductForm, place: number) => form.productFormGroup.controls.modifiers.at(place);

/** The selected options as text. */
const chosen = (control: ModifierFormGroup): string =>
  control.value.options
    .map(({ name, quantity }) => (quantity ? `${name}${quantity}` : ''))
    .filter(Boolean)
    .join(' ');

const tap = (control: ModifierFormGroup, name: string): OptionFormGroup => {
  const option = control.controls.options.controls.find(({ value }) => value.name === name)!;
  // Only `selected` is patched; the rules set the quantity during this call. They can also refuse
  // the change, so a tap on a selected option doesn't always take it off.
  option.patchValue({ selected: !option.value.selected });
  return option;
};

test('a required nested choice counts only while its option is selected', () => {
  const form = open(BURGER());
  expect(form.isAddable()).toBe(true);
  const tea = tap(groupAt(form, 2), 'Tea');
  // Sweetness has no default, so it lacks a choice from the start, but that counts only now that
  // Tea is selected.
  expect(form.isAddable()).toBe(false);
  tap(tea.controls.modifiers.at(0), 'Sweet');
  expect(form.isAddable()).toBe(true);
  // This would leave the required group empty, so the option returns to its last accepted state.
  tap(tea.controls.modifiers.at(0), 'Sweet');
  expect(chosen(tea.controls.modifiers.at(0))).toBe('Sweet1');
});

test('an edited line keeps its choices, and gets defaults only for missing required ones', () => {
  const choices = [{ optionid: idOf('Onion'), quantity: 1 }];
  const form = open(BURGER(), new BasketProduct({ id: 9, productId: 1, quantity: 2, choices }));
  // Bun is required and has nothing in the line, so its default comes back. Toppings has Onion in
  // the line, so its other default, Lettuce, stays off. Meal is optional and stays empty.
  expect([0, 1, 2].map((place) => chosen(groupAt(form, place)))).toEqual(['Brioche1', 'Onion1', '']);
  expect(form.productFormGroup.value).toMatchObject({ quantity: 2, recipient: null });
});

test('a copy applies the rules without changing the form, and is saved unchanged', () => {
  const half = { supportschoicequantities: true, maxselects: 2, maxchoicequantity: 2, maxaggregatequantity: 2 };
  const metadata = [{ key: 'sides', value: 'half-whole' }];
  const form = open(groupsOf({ Halves: { rules: { ...half, metadata }, options: { Ale: {}, Beer: {}, Cider: {} } } }));
  const live = groupAt(form, 0);
  tap(live, 'Ale');
  const copy = form.copyFormControl(live);
  for (const name of ['Ale', 'Beer', 'Cider']) tap(copy, name);
  // A single choice counts as both halves, hence Ale2 after one tap. Two choices share the total
  // of 2 as Beer1 and Cider1.
  expect([chosen(live), chosen(copy)]).toEqual(['Ale2', 'Beer1 Cider1']);

  const told = vi.fn();
  form.productFormGroup.valueChanges.subscribe(({ modifiers }) => told(modifiers[0].subText));
  form.applyChoices(copy, live);
  // The listener was added after the taps, so it hears the save alone: one event, with both halves
  // already in place.
  expect(told.mock.calls).toEqual([[['Beer', 'Cider']]]);
  // The rules still hold on the form after the save: without Beer, Cider becomes the whole again.
  tap(live, 'Beer');
  expect(chosen(live)).toBe('Cider2');
});

test('saving a nested copy replaces the group’s other choice', () => {
  const drinks = {
    Water: DEFAULT,
    Tea: { modifiers: groupsOf({ Extras: { options: { Lemon: DEFAULT, Mint: {} } } }) },
  };
  const form = open(groupsOf({ Drink: { rules: REQUIRED, options: drinks } }));
  const drink = groupAt(form, 0);
  const tea = drink.controls.options.at(1);
  const copy = form.copyFormControl(tea);
  copy.patchValue({ selected: true });
  tap(copy.controls.modifiers.at(0), 'Lemon');
  // The copy has no parent group, so selecting it can't push out Water. That happens on saving,
  // when the event of the real option settles its group.
  expect(chosen(drink)).toBe('Water1');
  form.applyChoices(copy, tea);
  expect([chosen(drink), chosen(tea.controls.modifiers.at(0))]).toEqual(['Tea1', '']);
  // A required option that is tapped again stays selected.
  const second = form.copyFormControl(tea);
  // Even without its group the copy knows that a choice is required, because an option's value
  // includes the group's limits. Lemon, taken off before, stays off in the new copy.
  second.patchValue({ selected: false });
  expect(second.value).toMatchObject({ selected: true, modifiers: [{ subText: [] }] });
});

test('applies the rules before it emits a change; a released form applies none', () => {
  const form = open(BURGER());
  const bun = groupAt(form, 0);
  const heard: string[] = [];
  // The tap patches only `selected`, so the 1 heard here shows that the rules ran first. A single
  // entry shows that they cause no second event.
  bun.controls.options.at(1).valueChanges.subscribe(({ selected, quantity }) => heard.push(`${selected} ${quantity}`));
  tap(bun, 'Corn');
  expect([heard, chosen(bun)]).toEqual([['true 1'], 'Corn1']);
  form.killSubs();
  tap(bun, 'Brioche');
  // Compares `selected` and not the quantities: with no rules running, Brioche is selected but its
  // quantity is never raised, so `chosen` would leave it out.
  expect(bun.value.options.map(({ selected }) => selected)).toEqual([true, true]);
});

const AUTO_ADD = [{ key: 'auto-add', value: 'true' }];

// Each row gives the groups the form opens with, the groups that loading returns, and how often
// the product is sent. The groups are functions, so that each use gets new records.
test.each([
  ['with options is not added with its defaults instead', BURGER, BURGER, 1],
  ['that has no options is not sent again', () => [], () => [], 1],
  ['whose options were never loaded is sent again with defaults', () => [], BURGER, 2],
])('a refused product %s', async (_name, groups, loaded, tries) => {
  const refusal = [{ message: 'Please make a selection for Bun.' }];
  actions.addToBasket.mockRejectedValue(refusal);
  actions.getModifiers.mockResolvedValue(loaded());
  const form = open(groups(), undefined, undefined, burger(AUTO_ADD));
  // Set after opening, so that the last request must carry the customer's quantity, also when it
  // is a second try.
  form.productFormGroup.patchValue({ quantity: 3 });
  await expect(form.addToBag()).rejects.toBe(refusal);
  expect(actions.addToBasket).toHaveBeenCalledTimes(tries);
  const [[line]] = actions.addToBasket.mock.lastCall!;
  // Arrays must match in length, so this means exactly three choices: Brioche with id 2, then two
  // more whose fields don't matter, for the default toppings.
  expect(line).toMatchObject({ productid: 1, quantity: 3, choices: loaded().length ? [{ choiceid: 2 }, {}, {}] : [] });
  for (const [, , options] of actions.getModifiers.mock.calls) expect(options).toEqual({ store: false });
});

test('doesn’t reject after the product was added, even if a later step fails', async () => {
  const rules = [{ chainproductid: 70, quantity: 2, choices: [{ chainchoiceid: 800, quantity: 1 }] }];
  const product = burger([{ key: 'product-add', value: JSON.stringify(rules) }]);
  const menu = new Menu({
    categories: [{ id: 1, name: 'Sauces', products: [{ id: 7, chainproductid: 70, name: 'Dip' }] }],
  });
  // The basket already holds one dip with the choice that the rule names: option 8 is Hot, whose
  // `chainoptionid` is 800.
  const dips = [{ id: 5, productId: 7, quantity: 1, choices: [{ optionid: 8, quantity: 1 }] }];
  const products = [{ id: 4, productId: 1, quantity: 1 }, ...dips].map((line) => new BasketProduct(line));
  // The first request, for the burger, succeeds; the second, for the dip, fails.
  actions.addToBasket.mockResolvedValueOnce({ payload: { products } }).mockRejectedValueOnce('sold out');
  actions.getModifiers.mockResolvedValue(groupsOf({ Heat: { options: { Hot: { chainoptionid: 800 } } } }));
  actions.getBasket.mockResolvedValue('the latest basket');

  expect(await open([], undefined, menu, product).addToBag()).toBe('the latest basket');
  expect(events.addedToBasket).toHaveBeenCalledWith([expect.objectContaining({ basketProduct: products[0] })]);
  const [[companion]] = actions.addToBasket.mock.lastCall!;
  // The rule asks for 2 and the basket has 1, so the request is for 1. The chain ids 70 and 800
  // have become the menu's ids 7 and 8.
  expect(companion).toMatchObject({ productid: 7, quantity: 1, choices: [{ choiceid: 8, quantity: 1 }] });
});
