import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { OfferMetadata } from '../../../core/models/offer-metadata';
import { OloReward } from '../../../core/models/olo-reward.model';
import { OfferStep, nextOfferStep } from './offer-step';

const METADATA: OfferMetadata = { key: '', keyword: 'deal', applicable_products: [] };
const P = 'Primary_Product';
const O = `${P} override`;
const C = 'conditional_product';

/** Product 1 has the first role, 2 the second, and so on. Product 9 has none. */
function menuWith(key: string, roles: string[], ofCategory?: string) {
  const marks = (role?: string) =>
    role
      ? [
          { key: key.toUpperCase(), value: 'true' },
          { key: 'Deal', value: role },
        ]
      : [];
  const product = (id: number, role?: string) => ({
    id,
    chainproductid: 1500 + id,
    name: `p${id}`,
    metadata: marks(role),
  });
  const products = [...roles.map((role, index) => product(index + 1, role)), product(9)];
  return new Menu({ id: 1, categories: [{ id: 1, name: 'Food', products, metadata: marks(ofCategory) }] });
}

const bagWith = (lines: Record<number, number>, more: object = {}) =>
  new Basket({
    id: 'b',
    products: Object.entries(lines).map(([id, quantity]) => ({ id: `l${id}`, productId: Number(id), quantity })),
    ...more,
  });

/** Returns the step as text. "add 1 2!": product 2 needs choices. "pick?": the member is asked first. */
function inWords(step: OfferStep): string {
  if (step.kind === 'add') {
    const items = step.items.map(({ product, needsChoice }) => `${product.id}${needsChoice ? '!' : ''}`);
    return [step.asksFirst ? 'add?' : 'add', ...items].join(' ');
  }
  if (step.kind === 'pick') {
    const params = Object.entries(step.params).map(([name, value]) => `${name}=${value}`);
    return [step.asksFirst ? 'pick?' : 'pick', ...params].join(' ');
  }
  if (step.kind === 'shop') return `shop ${typeof step.for === 'object' ? step.for.id : step.for}`;
  return step.kind;
}

const next = (metadata: Partial<OfferMetadata> | null, menu: Menu, basket: Basket) =>
  inWords(
    nextOfferStep(new OloReward({ label: 'Deal', meta_data: metadata && { ...METADATA, ...metadata } }), menu, basket),
  );

test.each<[key: string, roles: string[], bag: Record<number, number>, step: string]>([
  ['freex', [P], {}, 'add 1'],
  ['freex', [O], {}, 'add 1!'],
  ['freex', [P, P], {}, 'pick'],
  ['freex', [P, P], { 2: 1 }, 'apply'],
  ['freex', [C], {}, 'not-sold'],
  ['x4', [P, O], {}, 'pick?'],
  ['x4', [P, O], { 2: 1 }, 'apply'],
  ['x4', [O], { 1: 1 }, 'add 1!'],
  ['freexwy', [P, C], {}, 'add 1 2'],
  ['freexwy', [P, C], { 2: 1 }, 'add 1'],
  ['freexwy', [P, C], { 1: 1, 2: 1 }, 'apply'],
  ['freexwy', [P, `${C} override`], { 1: 1 }, 'add? 2!'],
  ['freexwy', [P], {}, 'shop anything'],
  ['freexwy', [P], { 9: 1 }, 'add 1'],
  ['freexwy', [P], { 1: 1 }, 'apply'],
  ['freexwy', [P, P], { 9: 1 }, 'pick?'],
  ['freexwy', [P, P, C], { 9: 1 }, 'shop 3'],
  ['freexwy', [P, C, C], {}, 'shop partner'],
  ['freexwy', [P, C, C], { 3: 1 }, 'add 1'],
  ['freexwy', [P, P, C], { 3: 1 }, 'pick?'],
  ['bogo', [P, P], {}, 'pick? addAmount=2'],
  ['bogo', [P, P], { 2: 1 }, 'add 2'],
  ['bogo', [P, P], { 2: 2 }, 'apply'],
  ['bogo', [O], {}, 'add 1! 1!'],
  ['bogo2forChoice', [P, O], {}, 'pick? selectAmount=2 overrideDefault=true'],
  ['bogo2forChoice', [P, P], { 1: 2 }, 'pick? selectAmount=1'],
  ['bogo2forChoice', [P, P], { 1: 1, 2: 1 }, 'apply'],
  ['uptox3', [P, P], { 1: 1 }, 'pick? selectAmount=2'],
  ['uptox3', [P, P], { 1: 4 }, 'apply'],
  ['bundle3', [P, P], {}, 'pick? selectAmount=3 bundle=true'],
  ['bundle3', [], {}, 'not-sold'],
  ['bundle', [], {}, 'shop anything'],
  ['bundle', [], { 9: 1 }, 'apply'],
  ['bundlenochoice', [P, P, P], { 2: 1 }, 'add 1 3'],
  ['bundlenochoice', [P, P], { 1: 1, 2: 1 }, 'apply'],
  ['bundlenochoice', [], { 9: 1 }, 'apply'],
  ['td', [], {}, 'shop anything'],
  ['td', [], { 9: 1 }, 'apply'],
  ['other', [], {}, 'shop anything'],
  ['other', [], { 9: 1 }, 'apply'],
])('%s with %j and %j in the bag: %s', (key, roles, bag, step) => {
  expect(next({ key }, menuWith(key, roles), bagWith(bag))).toBe(step);
});

test('all products of a marked category count, without their own marks', () => {
  expect(next({ key: 'bogo2forChoice' }, menuWith('bogo2forChoice', [O], P), bagWith({ 9: 1 }))).toBe(
    'pick? selectAmount=1',
  );
});

test('the products of a bundle without a choice need only the keyword', () => {
  expect(next({ key: 'bundlenochoice' }, menuWith('other', [P, P]), bagWith({ 9: 1 }))).toBe('add 1 2');
  expect(next({ key: 'bundle2' }, menuWith('other', [P, P]), bagWith({ 9: 1 }))).toBe('not-sold');
});

test('a reward for a product adds it once', () => {
  const fries = { type: 'purchased', applicable_products: [1501] };
  const menu = menuWith('', ['']);
  expect(next(fries, menu, bagWith({}))).toBe('add 1');
  expect(next(fries, menu, bagWith({ 1: 1 }))).toBe('apply');
  expect(next({ ...fries, applicable_products: [1777] }, menu, bagWith({ 9: 1 }))).toBe('apply');
  expect(next({ ...fries, applicable_products: [] }, menu, bagWith({ 1: 1 }))).toBe('apply');
});

test('adds nothing if a reward is already applied', () => {
  const menu = menuWith('freex', [P]);
  expect(next({ key: 'freex' }, menu, bagWith({}, { appliedrewards: [{ rewardid: 1, label: 'Other' }] }))).toBe(
    'apply',
  );
  expect(next({ key: 'freex' }, menu, bagWith({}, { discounts: [{ description: 'Deal', amount: 2 }] }))).toBe('apply');
  expect(next(null, menu, bagWith({ 9: 1 }))).toBe('apply');
});
