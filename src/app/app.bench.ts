import { TestBed } from '@angular/core/testing';
import { Login } from '../core/models/credential.model';
import { Menu } from '../core/models/menu.model';
import { ProductService } from '../core/shell/product.service';
import { PERSISTED_STATE_KEY } from '../core/state/kept-state';
import { startPlatform } from '../core/util/local-platform-fixture';
import { createLine, openApp } from './facade/app-fixture';
import { CustomProductFormService } from './location/product/custom-product-form.service';

/** `scripts/bench.mjs` prints the lines that begin with this mark. */
const MARK = '▸';
const ROUNDS = 200;

function print(what: string, figure: string, limit = '') {
  console.log(`${MARK} ${what.padEnd(62)}${figure.padStart(24)}   ${limit}`);
}

/** Calls `run` many times, and ignores the first quarter as a warm-up. */
function measure(what: string, limit: string, run: (round: number) => unknown) {
  const times = Array.from({ length: ROUNDS }, (_, round) => {
    const began = performance.now();
    run(round);
    return performance.now() - began;
  });
  const sorted = times.slice(ROUNDS / 4).sort((one, other) => one - other);
  const at = (part: number) => sorted[Math.floor(sorted.length * part)].toFixed(2);
  print(what, `${at(0.5)} ms (${at(0.95)} ms)`, limit);
}

/** To add a row, first prepare the app, then `measure` only the work. */
test('bench', { timeout: 60_000 }, async () => {
  const platform = await startPlatform();
  const app = openApp(platform);
  const { actions, now } = app;
  try {
    print('', 'middle (slow)', 'limit');

    await actions.authenticate(new Login({ login: 'ann@example.com', password: 'Demo1234!' }));
    await actions.createBasket(101);
    const line = await createLine(app, 'Maple Classic');
    await actions.addToBasket(Array.from({ length: 20 }, () => line));
    const count = now().basket!.products.length;
    const dispatch = `one dispatch with the stored state written, ${count} lines in the bag`;
    measure(dispatch, '2 ms', (round) => actions.setRedirect(`/${round}`));
    print('the stored state', `${(localStorage.getItem(PERSISTED_STATE_KEY)!.length / 1000).toFixed(1)} kB`);

    const { restaurants } = await answer<{ restaurants: { id: number }[] }>('stores/');
    const menus = await Promise.all(restaurants.map(({ id }) => answer<object>(`olo/restaurants/${id}/menu`)));
    const size = (menu: object) => JSON.stringify(menu).length;
    const largest = menus.reduce((one, other) => (size(other) > size(one) ? other : one));
    measure(
      `the models of the largest sample menu, ${(size(largest) / 1000).toFixed(0)} kB`,
      '',
      () => new Menu(largest),
    );

    const { selectedLocation, selectedMenu } = now();
    const combo = ProductService.findProductByProperty('name', 'Maple Classic Combo', selectedMenu)!;
    const groups = await actions.getModifiers(selectedLocation, combo, { store: false });
    const forms = TestBed.inject(CustomProductFormService);
    const open = () => forms.productForm(combo, groups, { register: true, menu: selectedMenu });
    measure('the option form of the largest sample product', '10 ms', open);
    const form = open();
    form.productFormGroup.valueChanges.subscribe(() => {
      form.validate(form.productFormGroup);
      void form.calculateCostAndCalories();
    });
    const sizes = form.productFormGroup.controls.modifiers.at(0).controls.options;
    measure('one tap in it, checked and priced', '4 ms', (round) => sizes.at(round % 3).patchValue({ selected: true }));
  } finally {
    platform.stop();
  }

  async function answer<T>(path: string): Promise<T> {
    return (await fetch(`${platform.root}/api/${path}`)).json() as Promise<T>;
  }
});
