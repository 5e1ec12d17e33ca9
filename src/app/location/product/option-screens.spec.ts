/*
 * Taps through the option forms like a guest, then compares the options that the product form
 * holds. `openOptions` draws a form into `page`. When a tap opens a modal, the replaced
 * `ModalController` draws it into `modal`, and `tap` goes there until `close` has run, so one list
 * of taps can lead into modals and out again. These variables are shared by the whole file, so its
 * tests must run one after another.
 */
import { Type, inputBinding } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { PdpFormType } from '../../../core/product/pdp';
import { focusMissingChoice } from '../../../core/product/missing-choice';
import { chosenOptions } from '../../../core/product/product-configuration';
import { ProductFormValue } from '../../../core/product/product-form-groups';
import { ProductFormService } from '../../../core/product/product-form.service';
import { BRAND_SCREENS } from '../../../core/shell/brand-screens';
import { ModalController } from '../../../core/shell/modal-controller.adapter';
import { ProductService } from '../../../core/shell/product.service';
import { startPlatform, TestPlatform } from '../../../core/util/local-platform-fixture';
import { screenOf } from '../../../core/util/screen-fixture';
import { openApp, TestApp } from '../../facade/app-fixture';
import { CustomAdditionalSidesComponent } from './custom-additional-sides.component';
import { CustomPdpFormSwitchComponent } from './custom-pdp-form-switch.component';

let platform: TestPlatform;
let app: TestApp;
let page: ReturnType<typeof screenOf>;
/** The open modal, because Ionic's own shows nothing in this test. */
let modal: typeof page | null = null;
/**
 * Belongs to the modal that was created last. Only one can be open at a time, because closing it
 * leads taps back to the page.
 */
let close: (answer?: unknown) => Promise<boolean>;

const modals = {
  create: async ({ component, componentProps }: { component: Type<unknown>; componentProps: object }) => {
    let closed!: (answer: object) => void;
    // The executor runs at once, so `closed` is assigned before `close` can be called. Whoever
    // awaits `onDidDismiss` gets the answer as `{ data }`.
    const end = new Promise<object>((resolve) => (closed = resolve));
    const fixture = TestBed.createComponent(component);
    document.body.append(page.element); // the test bed shows only one component
    close = async (data) => {
      // The modal is removed before the answer is handed over, so the code that waits for the
      // answer, and the next tap, already meet the page.
      fixture.destroy();
      modal = null;
      closed({ data });
      return true;
    };
    return {
      // The component is created earlier, but it gets its inputs and is first drawn here.
      present: async () => void (modal = draw(fixture, componentProps)),
      onDidDismiss: () => end,
      dismiss: close,
    };
  },
};

/**
 * Sets the inputs before the first change detection, because reading a required input without a
 * value throws an error.
 */
function draw(fixture: ComponentFixture<unknown>, inputs: object) {
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  return screenOf(fixture);
}

beforeAll(async () => {
  platform = await startPlatform();
});
beforeEach(async () => {
  // Adds an empty function only if the test's DOM has none, so that code which scrolls to an
  // element doesn't fail.
  Element.prototype.scrollIntoView ??= () => undefined;
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: modals },
      { provide: BRAND_SCREENS, useValue: { sides: async () => CustomAdditionalSidesComponent } },
      { provide: IonModalToken, useValue: { dismiss: (answer: unknown) => close(answer) } },
    ],
  });
  // Must follow `configureTestingModule`, because providers can't be changed once something has
  // been injected.
  app = openApp(platform);
  await app.actions.createBasket(101);
});
afterAll(() => platform?.stop());

/**
 * Opens a product's options in the chosen form without the page around them, and returns the
 * product form so that a test can read the result.
 */
async function openOptions(name: string, formType = PdpFormType.DEFAULT) {
  const { selectedLocation, selectedMenu } = app.now();
  const categoryProduct = ProductService.findProductByProperty('name', name, selectedMenu)!;
  const groups = await app.actions.getModifiers(selectedLocation, categoryProduct, { store: false });
  const productForm = TestBed.inject(ProductFormService).productForm(categoryProduct, groups, { register: true });
  productForm.validate(productForm.productFormGroup);
  const layout = { formType, productForm, selectedLocation, stamp: '', handleNestedScroll: () => undefined };
  // Wraps each value in a function that returns it, because the switch expects the signals of a
  // page, and a signal is read by calling it.
  const signals = Object.fromEntries(Object.entries(layout).map(([name, value]) => [name, () => value]));
  const bindings = [inputBinding('layout', () => signals)];
  page = screenOf(TestBed.createComponent(CustomPdpFormSwitchComponent, { bindings }));
  return productForm;
}

/** Taps a control by the start of its text, because an option's price follows its name. */
const tap = (words: string) => (modal ?? page).tap(new RegExp(`^${words}`));

const told = ({ modifiers }: ProductFormValue) =>
  chosenOptions(modifiers)
    .map(({ option: { name, quantity } }) => (quantity > 1 ? `${quantity} ${name}` : name))
    .join(', ');

/**
 * The buttons show their translation keys in these tests, so taps look for the keys.
 */
const [SAVE, CANCEL] = ['Common.Labels.Save', 'Common.Labels.Cancel'];

// Each row has a title, a product, the taps and the options selected at the end. In the first,
// Side opens a modal where Onion Rings are chosen and saved, Lettuce is deselected on the page,
// and Large then takes over all of it: Onion Rings stay, Lettuce stays off and Tomato stays on.
test.each([
  [
    'a new size keeps selected and deselected options',
    'Maple Classic Combo',
    ['Side', 'Onion Rings', SAVE, 'Lettuce', 'Large'],
    'Large, Onion Rings, Tomato',
  ],
  [
    'Cancel changes nothing',
    'Maple Classic Combo',
    ['Side', 'Onion Rings', CANCEL],
    'Small, Maple-Salt Fries, Lettuce, Tomato',
  ],
  [
    'Save keeps the choices inside an option',
    'Maple Classic Combo',
    ['Drink', 'Iced Tea', 'Sweet', SAVE],
    'Small, Maple-Salt Fries, Iced Tea, Sweet, Lettuce, Tomato',
  ],
  [
    'Cancel inside an option restores the previous choice',
    'Maple Classic Combo',
    ['Drink', 'Lemonade', 'Iced Tea', 'Sweet', CANCEL, SAVE],
    'Small, Maple-Salt Fries, Lemonade, Lettuce, Tomato',
  ],
  [
    'Save waits for a required choice',
    'Maple Classic Combo',
    ['Drink', SAVE, 'Lemonade', SAVE],
    'Small, Maple-Salt Fries, Lemonade, Lettuce, Tomato',
  ],
  [
    'an extra can be deselected',
    'Maple Shake',
    ['Maple Drizzle', 'Crushed Cookie', 'Maple Drizzle'],
    'Whipped Cream, Crushed Cookie',
  ],
  ['a required choice can only be replaced', 'Grilled Cheese', ['Sesame', 'Sesame'], 'Sesame'],
  [
    'halves are saved as halves',
    'Half & Half Fries',
    ['Your Halves', 'Onion Rings', 'Golden Nuggets', SAVE],
    'Onion Rings, Golden Nuggets',
  ],
  [
    'the second side can be chosen later on its own card',
    'Tender Plate',
    ['First Side', 'Sweet Corn', SAVE, 'Second Side', 'Little Salad', SAVE],
    'Sweet Corn, Little Salad',
  ],
  [
    'the card of a sauce opens its amounts',
    'Crispy Chicken',
    ['Garlic Mayo', 'Light', SAVE, 'Lettuce'],
    'Garlic Mayo, Portion, Light, Pickles',
  ],
])('%s', async (_, product, taps, result) => {
  const form = await openOptions(product);
  // Each tap is awaited, because it can open or close the modal that the next one has to hit.
  for (const text of taps) await tap(text);
  expect(told(form.productFormGroup.value)).toBe(result);
});

test.each([
  ['Maple Harvest Salad', PdpFormType.DEFAULT, /^Maple Vinaigrette/],
  ['Maple Classic Combo', PdpFormType.DEFAULT, /^Drink/],
  ['Garden Bowl', PdpFormType.ACCORDION, /^Base/],
])('the missing choice of "%s" can be focused', async (product, formType, name) => {
  await openOptions(product, formType);
  focusMissingChoice(page.element);
  // The focus may be on an input inside a card, so the text is taken from the label or button
  // around it.
  expect(document.activeElement?.closest('label, button')?.textContent?.trim()).toMatch(name);
});

test('the accordion opens three levels of options, and respects the limits', async () => {
  const form = await openOptions('Garden Bowl', PdpFormType.ACCORDION);
  for (const text of ['Base', 'Warm Grains', 'Wild Rice', 'Maple Butter', SAVE]) await tap(text);
  // Avocado, Carrots and Mushrooms fill the three places, so the tap on Sweet Corn has no effect
  // and the note appears. Fresh Batch is in the result without a tap because it is preselected.
  for (const text of ['Good Things', 'Avocado', 'Carrots', 'Mushrooms', 'Sweet Corn']) await tap(text);
  expect(told(form.productFormGroup.value)).toBe(
    'Warm Grains, Wild Rice, Maple Butter, Avocado, Carrots, Mushrooms, Fresh Batch',
  );
  expect(page.text()).toContain("That's all 3.");
});

test('an accordion with one group also shows the groups of its selected option', async () => {
  const form = await openOptions('The Lumberjack', PdpFormType.ACCORDION);
  for (const text of ['Base', 'Warm Grains', 'Which Grain?', 'Quinoa']) await tap(text);
  // `hasInside` is false for the options of a single group, so Quinoa was tapped on the page
  // itself.
  expect(modal).toBeNull();
  expect(told(form.productFormGroup.value)).toBe('Warm Grains, Quinoa');
});
