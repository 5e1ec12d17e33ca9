/*
 * Exercises SavedProductService through the app's own actions and state on a local test platform,
 * which is started once, while each test opens a new app with a new basket. ModalController is
 * mocked, so no dialog is rendered: opening one records its class name and immediately answers
 * with a name. Alerts that go through the app state don't appear in `dialogs`, and are read from
 * `alertContent`. The last test needs only the pipe.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { offline } from '../../../core/facade/facade-fixture';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Login } from '../../../core/models/credential.model';
import { SavedProduct, SavedProductChoice } from '../../../core/models/saved-product.model';
import { ModalController } from '../../../core/shell/modal-controller.adapter';
import { connectionHelp } from '../../../core/util/connection-help';
import { startPlatform, TestPlatform } from '../../../core/util/local-platform-fixture';
import { createLine, openApp, TestApp } from '../../facade/app-fixture';
import { FlatAndFilterSpChoicesPipe } from './flat-and-filter-sp-choices.pipe';
import { SavedProductService } from './saved-product.service';

let platform: TestPlatform;
let app: TestApp;
let service: SavedProductService;
/** The class names of the opened dialogs. */
let dialogs: string[];

beforeAll(async () => {
  platform = await startPlatform();
});
beforeEach(async () => {
  app = openApp(platform);
  await app.actions.createBasket(101);
  service = TestBed.inject(SavedProductService);
  dialogs = [];
  // Each dialog counts as dismissed at once, so `saveProduct` goes on as if the guest had entered
  // "Mine".
  const onDidDismiss = async () => ({ data: { name: 'Mine' } });
  const modal = { present: async () => undefined, onDidDismiss, dismiss: async () => true };
  vi.spyOn(TestBed.inject(ModalController), 'create').mockImplementation(async ({ component }) => {
    // Drops a leading underscore, so that `_UnavailableItemAlertComponent` and
    // `UnavailableItemAlertComponent` are recorded alike.
    dialogs.push((component as { name: string }).name.replace(/^_/, ''));
    return modal as unknown as HTMLIonModalElement;
  });
});
// If the platform failed to start, `platform` is undefined, and the optional call avoids a second
// error that would hide the first.
afterAll(() => platform?.stop());

const signIn = () => app.actions.authenticate(new Login({ login: 'ann@example.com', password: 'Demo1234!' }));
/**
 * For a signed-in member the service emits only after the load has ended, so the first value is
 * enough.
 */
const list = () => firstValueFrom(service.getSavedProducts());

test('saves an item with its options and their quantities, finds it again, and adds it to the bag', async () => {
  await signIn();
  const { selectedLocation } = app.now();
  const order = await createLine(app, 'Triple Timber');
  // Makes one option differ from the others, so that lost or mixed-up quantities would show in the
  // expected [1, 2, 1, 1].
  order.choices[1].quantity = 2;
  // The bag line has quantity 3, but `saveProduct` writes 1, which the expectation on the saved
  // product checks.
  await app.actions.addToBasket([new BasketProduct({ ...order, quantity: 3 })]);
  const [line] = app.now().basket!.products;

  await service.saveProduct(line, selectedLocation);
  const products = await list();
  const saved = products.at(-1)!;
  expect(saved).toMatchObject({ name: 'Mine', product: { name: 'Triple Timber', quantity: 1 } });
  expect(saved.product.choices!.map(({ quantity }) => quantity)).toEqual([1, 2, 1, 1]);

  expect(await service.getSelectedProduct(line, products, selectedLocation)).toBe(saved);
  // All option quantities become 1 here. The item still matches, because the comparison uses the
  // ids of the options and not their quantities.
  const single = { ...line, choices: line.choices.map((choice) => ({ ...choice, quantity: 1 })) };
  expect(await service.getSelectedProduct(single as BasketProduct, products, selectedLocation)).toBe(saved);
  // With only the first of the options left, the ids differ, so the same product alone is no
  // match.
  const plain = { ...line, choices: line.choices.slice(0, 1) };
  expect(await service.getSelectedProduct(plain as BasketProduct, products, selectedLocation)).toBeNull();

  expect(await service.addToBasketSavedProductById(String(saved.id))).toBe(true);
  const told = ({ choices }: BasketProduct) => choices.map(({ name, quantity }) => `${quantity} ${name}`);
  // The line at index 0 is the one added at the start; the saved item is added after it, at index
  // 1.
  expect(told(app.now().basket!.products[1])).toEqual(told(line));
});

// The first three changes make `addIfSold` return false, while the last two rows name an action
// that rejects. Both ways must end in the same alert.
test.each([
  ['is not on the menu', { chainproductid: 999999 }],
  ['is marked unavailable', { availability: { available: false } }],
  ['has no availability', { availability: undefined }],
  ['fails to load', {}, 'getModifiers'],
  ['is refused', {}, 'addToBasket'],
] as const)('a saved item that %s is not added, and an alert says so', async (_, change, failing?) => {
  const known = { name: 'Maple-Salt Fries', chainproductid: 1501, availability: { available: true } };
  const { selectedLocation, selectedMenu } = app.now();
  // A plain Error counts neither as handled nor as a lost connection, so the service falls through
  // to the alert about the item.
  if (failing) vi.spyOn(app.actions, failing).mockRejectedValue(new Error());
  const saved = new SavedProduct({ id: 1, product: { ...known, ...change } });
  expect(await service.addToBasketSavedProduct(saved, selectedLocation, selectedMenu)).toBe(false);
  expect(dialogs).toEqual(['UnavailableItemAlertComponent']);
  expect(app.now().basket!.products).toEqual([]);
});

test('a saved item that is not added because the connection is lost is not called unavailable', async () => {
  const { selectedLocation, selectedMenu } = app.now();
  // A failure without a response takes another branch: `tellGuest` puts its text into the app
  // state, and the alert about the item is never opened.
  vi.spyOn(app.actions, 'addToBasket').mockRejectedValue(offline());
  const product = { name: 'Maple-Salt Fries', chainproductid: 1501, availability: { available: true } };
  const saved = new SavedProduct({ id: 1, product });
  expect(await service.addToBasketSavedProduct(saved, selectedLocation, selectedMenu)).toBe(false);
  expect(dialogs).toEqual([]);
  expect(app.now().alertContent!.description).toEqual([connectionHelp()]);
});

test('the list belongs to the current member, even after a failed load', async () => {
  const heard: number[] = [];
  const subscription = service.getSavedProducts().subscribe(({ length }) => heard.push(length));
  // Rejects only once and must be set before the sign-in, because the open subscription starts the
  // load as soon as there is a member.
  vi.spyOn(app.actions, 'getSavedProducts').mockRejectedValueOnce(new Error());
  await signIn();
  // The first 0 is for no member, the second for the member whose load failed: the error is
  // caught, and the still missing list counts as empty.
  await vi.waitFor(() => expect(heard).toEqual([0, 0]));
  // The subscription has moved on to the stored list despite the failure, so this later load
  // reaches it without subscribing again.
  await app.actions.getSavedProducts(true);
  expect(heard.at(-1)).toBeGreaterThan(2);
  await app.actions.userLoggedOut();
  expect(heard.at(-1)).toBe(0);
  subscription.unsubscribe();
});

test.each([
  [false, 0],
  [true, 1],
])('removes a saved item only after a confirmation: %s', async (answer, requests) => {
  const remove = vi.spyOn(app.actions, 'deleteSavedProduct').mockResolvedValue({ type: '', payload: [] });
  // Not awaited yet, because the promise settles only after the alert's callback has been called
  // with the answer below.
  const removed = service.deleteSavedProduct(new SavedProduct({ id: 7 }));
  app.now().alertContent!.callback!(answer);
  expect(await removed).toBe(answer);
  expect(remove).toHaveBeenCalledTimes(requests);
});

test('lists the options of a saved item, without those that are only instructions', () => {
  const choice = (name: string, ...choices: object[]) => ({ name, choices }) as unknown as SavedProductChoice;
  // "Bacon" must survive although its parent "CUSTOMIZE" is dropped, and the result doesn't keep
  // the input's order.
  const choices = [choice('CUSTOMIZE', choice('Bacon'), choice('Choose a Sauce')), choice('Add Extra Pickles')];
  const names = new FlatAndFilterSpChoicesPipe().transform(choices).map(({ name }) => name);
  expect(names).toEqual(['Add Extra Pickles', 'Bacon']);
});
