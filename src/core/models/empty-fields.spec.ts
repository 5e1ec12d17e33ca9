/*
 * Checks that the models cope with null in the platform's data. A locally started platform
 * delivers records of an order and a member, and pathsOf lists the fields in them. For each path,
 * without makes a copy with that one field set to null, the matching model is built from the copy,
 * and use exercises what can be reached from it. Exceptions are gathered as text and compared with
 * an empty list at the end.
 */
import { startPlatform, TestPlatform } from '../util/local-platform-fixture';
import { BaseModel } from './base.model';
import { Basket } from './basket.model';
import { BillingScheme } from './billing.model';
import { FavoriteOrder } from './favorite-order.model';
import { Menu } from './menu.model';
import { OptionGroup } from './option-group.model';
import { Order } from './order.model';
import { PunchhBalance, PunchhHistoryEvent, PunchhRedeemable } from './punchh.model';
import { Restaurant } from './restaurant.model';
import { SavedProduct } from './saved-product.model';

/**
 * The keys from the root of a record down to a field, such as categories, *, name.
 */
type Path = string[];
type Fields = Record<string, unknown>;

/** Returns the paths of all fields. `*` is each entry of a list. */
function pathsOf(value: unknown): Path[] {
  // Entries of one list yield equal paths: [{a: 1}, {a: 2}] gives *.a twice. The test removes the
  // duplicates. An empty list yields nothing below its own key.
  if (Array.isArray(value)) return value.flatMap(pathsOf).map((path) => ['*', ...path]);
  if (!value || typeof value !== 'object') return [];
  // A field comes before the fields inside it: {a: {b: 1}} gives a and a.b, so the whole object is
  // also tried as null.
  return Object.entries(value).flatMap(([key, field]) => [[key], ...pathsOf(field).map((path) => [key, ...path])]);
}

/** Returns a copy in which the field is `null`. */
function without([key, ...rest]: Path, value: unknown): unknown {
  // The key is * here and is dropped. The rest of the path applies to all entries, so they lose
  // the field together.
  if (Array.isArray(value)) return value.map((entry) => without(rest, entry));
  // Entries that lack the key stay as they are, because a list can mix records of different
  // shapes.
  if (!value || typeof value !== 'object' || !(key in value)) return value;
  // Copies just the objects along the path. The fetched record stays intact for the next path.
  return { ...value, [key]: rest.length ? without(rest, (value as Fields)[key]) : null };
}

/** Reads all getters of a model and its nested models, and calls all methods without arguments. */
function use(value: unknown, seen = new Set<unknown>()): void {
  // Models can refer back to their parent, as a product does to its category. Without seen, the
  // recursion would not end.
  if (!value || typeof value !== 'object' || seen.has(value)) return;
  seen.add(value);
  if (value instanceof BaseModel) {
    // Starts at the instance and climbs to the parent classes, so inherited members are covered.
    // The members of BaseModel itself are left out.
    for (let type = value as object; type !== BaseModel.prototype; type = Object.getPrototypeOf(type) as object) {
      for (const name of Object.getOwnPropertyNames(type).filter((key) => key !== 'constructor')) {
        // Reading through the instance runs a getter with the model as this.
        const member = (value as unknown as Fields)[name];
        // A function's length doesn't count parameters from the first default on, so methods with
        // only defaulted parameters are called too.
        if (typeof member === 'function' && !member.length) member.call(value);
      }
    }
  }
  for (const field of Object.values(value)) use(field, seen);
}

/** Returns the platform's records of an order and a member, each with its model. Some are lists. */
async function fullRecords(root: string): Promise<[Model: new (record: never) => BaseModel, records: unknown][]> {
  const headers: Record<string, string> = { 'Content-Type': 'application/json' };
  // Sends a GET without a body and a POST with one; spreading an undefined value adds nothing.
  const ask = async (path: string, body?: object): Promise<Fields> => {
    const sent = body && { method: 'POST', body: JSON.stringify(body) };
    return (await fetch(`${root}/api/${path}`, { headers, ...sent })).json() as Promise<Fields>;
  };
  const { authToken } = await ask('profiles/login', { email: 'ann@example.com', password: 'Demo1234!' });
  // ask reads this shared object at the time of the call, so the requests from here on are made as
  // the member. The login has to come first.
  headers['Authorization'] = `Bearer ${(authToken as { token: string }).token}`;
  const { faves } = (await ask('olo/users/faves')) as { faves: FavoriteOrder[] };
  // This favourite also decides which restaurant and menu are fetched, so these records belong to
  // the same order.
  const { id: faveid, vendorid } = faves.find(({ disabled }) => !disabled)!;
  const basket = await ask('olo/baskets/createfromfave', { faveid, ignoreunavailableproducts: true });
  const [{ productId }] = basket['products'] as { productId: number }[];
  const schemes = await ask(`olo/baskets/${String(basket['id'])}/billingschemes`);
  return [
    [Restaurant, await ask(`stores/by-id-ref-or-slug/${vendorid}?gorvel=calendars`)],
    [Menu, await ask(`olo/restaurants/${vendorid}/menu`)],
    [OptionGroup, (await ask(`olo/products/${productId}/modifiers`))['optiongroups']],
    [Basket, basket],
    [BillingScheme, schemes['billingschemes']],
    [Order, (await ask('olo/users/recentorders'))['orders']],
    [FavoriteOrder, faves],
    [SavedProduct, (await ask('olo/users/savedproducts'))['savedproducts']],
    [PunchhBalance, await ask('punchh/api2/mobile/users/balance')],
    [PunchhHistoryEvent, await ask('punchh/api2/mobile/users/account_history')],
    [PunchhRedeemable, await ask('punchh/rewards')],
  ];
}

let platform: TestPlatform;
beforeAll(async () => {
  platform = await startPlatform();
});
// The platform is undefined if its start failed.
afterAll(() => platform?.stop());

test('models can be created and used although any field of the platform is `null`', async () => {
  const faults: string[] = [];
  for (const [Model, records] of await fullRecords(platform.root)) {
    const paths = new Map(pathsOf(records).map((path) => [path.join('.'), path]));
    // An empty or nearly empty answer would otherwise pass without testing anything.
    expect(paths.size, Model.name).toBeGreaterThan(2);
    for (const [name, path] of paths) {
      try {
        // The call to flat lets a single record and a list take the same way, with one model per
        // record.
        use([without(path, records)].flat().map((record) => new Model(record as never)));
      } catch (failure) {
        // Collecting instead of throwing lets one run report all failing fields, each with its
        // model and path.
        faults.push(`${Model.name} ${name}: ${String(failure)}`);
      }
    }
  }
  expect(faults).toEqual([]);
});
