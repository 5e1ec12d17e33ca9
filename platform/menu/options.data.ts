/*
 * Holds the option groups that products share, and functions that build groups which differ by
 * product. Groups nest: an option can carry `groups` of its own, such as the crispiness under the
 * bacon. Constants that other constants read while the module loads must stand above them. The
 * functions read theirs only when called, so they may use a constant declared further down.
 */
import {
  AMOUNT_CARDS,
  ANY,
  CARDS,
  chosen,
  counted,
  MODAL,
  ONE,
  ONE_OR_NONE,
  option,
  SIZE_BUTTONS,
  UP_TO_TWO,
  type GroupRow,
  type OptionRow,
  type Rule,
} from './menu-rows';

/**
 * The nutrition and allergen values are JSON text inside strings, not objects, so an edit must
 * keep them parseable.
 */
const CHEDDAR_MARKS = {
  description: 'Aged for nine months, sliced thick.',
  'nutritional-data': '[{"name":"Protein","value":"7 g"},{"name":"Calcium","value":"200 mg"}]',
  'allergen-data': '[{"name":"Milk"}]',
};

export const bun: GroupRow = {
  name: 'Bun',
  rule: ONE,
  marks: MODAL,
  picture: 'bread',
  options: [
    option('Sesame Bun', 0, 210, 'bread', { chosen: true }),
    option('Toasted Brioche', 0.5, 240, 'bread'),
    option('Gluten-Free Bun', 1.2, 190, 'bread'),
    option('Lettuce Wrap', 0, 10, 'lettuce'),
  ],
};

export const cheese: GroupRow = {
  name: 'Cheese',
  rule: ONE_OR_NONE,
  marks: MODAL,
  picture: 'cheese',
  options: [
    option('Aged Cheddar', 0, 110, 'cheese', { chosen: true, marks: CHEDDAR_MARKS }),
    option('Smoked Gouda', 0.4, 100, 'cheese'),
    option('Pepper Jack', 0.4, 105, 'cheese'),
  ],
};

/**
 * Nested under Maple Bacon only. It must stay above `TOPPINGS`, which reads it as soon as the
 * module loads.
 */
const crispiness: GroupRow = {
  name: 'How Crispy?',
  rule: ONE,
  options: chosen([option('Chewy'), option('Crispy'), option('Extra Crispy')], 'Crispy'),
};

/**
 * Each call of `toppings` hands this same array to `chosen`. Marking a row in place would
 * therefore carry the defaults of one product over to the next.
 */
const TOPPINGS: OptionRow[] = [
  option('Lettuce', 0, 5, 'lettuce'),
  option('Tomato', 0, 5, 'ketchup'),
  option('Pickles', 0, 5, 'pickle'),
  option('Red Onion', 0, 10, 'onion'),
  option('Mushrooms', 0.8, 25, 'mushroom'),
  option('Maple Bacon', 1.5, 90, 'bacon', { groups: [crispiness] }),
];

/** `names` are chosen by default. */
export const toppings = (...names: [string, string]): GroupRow => ({
  name: 'Toppings',
  rule: ANY,
  marks: CARDS,
  picture: 'ketchup',
  options: chosen(TOPPINGS, ...names),
});

export const sauce: GroupRow = {
  name: 'Sauce',
  rule: ONE,
  marks: MODAL,
  picture: 'honey',
  options: [
    option('Maple Mustard', 0, 60, 'honey', { chosen: true }),
    option('Smoky Ketchup', 0, 30, 'ketchup'),
    option('Garlic Mayo', 0, 110, 'garlic'),
    option('No Sauce'),
  ],
};

export const extras: GroupRow = {
  name: 'Extras',
  rule: ANY,
  marks: MODAL,
  picture: 'avocado',
  options: [
    option('Grilled Onions', 0, 20, 'onion'),
    option('Pickled Peppers', 0.5, 10, 'pepper'),
    option('Avocado', 1.5, 80, 'avocado'),
    option('Crispy Onion Rings', 1.2, 130, 'onion-rings'),
  ],
};

export const extraPatties: GroupRow = {
  name: 'Stack It Higher',
  rule: counted(5, 0, 10),
  marks: MODAL,
  picture: 'triple',
  options: [
    option('Beef Patty', 2, 220, 'maple-classic'),
    option('Cheddar Slice', 0.8, 110, 'cheese'),
    option('Bacon Strip', 0.9, 45, 'bacon'),
  ],
};

/** The sandwich has all these sauces. The card of each one sets its amount. */
export const sauceAmounts = (...names: string[]): GroupRow => ({
  name: 'Sauces',
  rule: ANY,
  marks: AMOUNT_CARDS,
  options: names.map((name) =>
    option(name, 0, null, name.includes('Honey') ? 'honey' : 'garlic', { chosen: true, groups: [portion(name)] }),
  ),
});

/**
 * Wraps the amounts in two levels: a group named after the sauce with the single, already chosen
 * option "Portion", and below it "How Much?", which starts at Regular. For `sauceAmounts('Garlic
 * Mayo')` the path is Sauces, Garlic Mayo, Portion, How Much?, Regular. `sauceAmounts` stands
 * above this constant, so it must not be called before the module has loaded.
 */
const portion = (name: string): GroupRow => ({
  name,
  rule: ONE,
  options: [
    {
      ...option('Portion'),
      chosen: true,
      groups: [
        {
          name: 'How Much?',
          rule: ONE,
          options: chosen(
            [option('None'), option('Light', 0, 30), option('Regular', 0, 60), option('Extra', 0.3, 120)],
            'Regular',
          ),
        },
      ],
    },
  ],
});

/**
 * `names` are the sauces chosen at the start. They may be left out, as in `comboSizes`, which then
 * passes no names to `chosen`.
 */
export const dippingSauces = (rule: Rule, ...names: string[]): GroupRow => ({
  name: 'Dipping Sauces',
  rule,
  marks: MODAL,
  picture: 'ketchup',
  options: chosen(
    [
      option('Hot Honey', 0, 70, 'honey'),
      option('Smoky Ketchup', 0, 30, 'ketchup'),
      option('Garlic Mayo', 0, 110, 'garlic'),
      option('Cheddar Dip', 0.5, 90, 'cheese'),
    ],
    ...names,
  ),
});

/**
 * Shared by combos and `twoSides`. Code that needs extra groups on a side must spread the row into
 * a new object, or the groups would show up in the other places too.
 */
const SIDES: OptionRow[] = [
  option('Maple-Salt Fries', 0, 340, 'fries'),
  option('Sweet Corn', 0, 150, 'corn'),
  option('Onion Rings', 0.8, 410, 'onion-rings'),
  option('Little Salad', 0.6, 90, 'salad'),
];

const sweetness: GroupRow = {
  name: 'How Sweet?',
  rule: ONE,
  options: chosen([option('Unsweetened'), option('Half Sweet', 0, 45), option('Sweet', 0, 90)], 'Unsweetened'),
};

/**
 * Used in combos without `chosen`, and no row is marked here, so a combo starts with a side but no
 * drink.
 */
const DRINKS: OptionRow[] = [
  option('Maple Cola', 0, 180, 'soda'),
  option('Lemonade', 0, 160, 'lemonade'),
  option('Iced Tea', 0, null, 'iced-tea', { groups: [sweetness] }),
  option('Ice Water', 0, null, 'water'),
  option('Maple Shake', 2.2, 620, 'shake-maple'),
  option('Chocolate Shake', 2.2, 640, 'shake-chocolate'),
];

/** Each size has the same groups, so that the app can keep the choices when the size changes. */
export const comboSizes = (burgerToppings: GroupRow): GroupRow => {
  // Built once for each call, and the same array goes to all sizes. Only `burgerToppings` differs
  // between combos.
  const inside: GroupRow[] = [
    { name: 'Side', rule: ONE, marks: MODAL, picture: 'fries', options: chosen(SIDES, 'Maple-Salt Fries') },
    { name: 'Drink', rule: ONE, marks: MODAL, picture: 'soda', options: DRINKS },
    dippingSauces(UP_TO_TWO),
    burgerToppings,
  ];
  // The groups are added after `chosen` has run, and the spread keeps what it set on each size.
  return {
    name: 'Size',
    rule: ONE,
    marks: SIZE_BUTTONS,
    options: chosen([option('Small'), option('Medium', 1, [90, 190]), option('Large', 1.8, [180, 360])], 'Small').map(
      (size) => ({ ...size, groups: inside }),
    ),
  };
};

/**
 * Puts the same groups under each size: `burgerSizes(bun, cheese)` offers both under Single,
 * Double and Triple.
 */
export const burgerSizes = (...inside: GroupRow[]): GroupRow => ({
  name: 'Size',
  rule: ONE,
  marks: SIZE_BUTTONS,
  options: chosen([option('Single'), option('Double', 2, 220), option('Triple', 3.5, 440)], 'Single').map((size) => ({
    ...size,
    groups: inside,
  })),
});

const seasoning: GroupRow = {
  name: 'Seasoning',
  rule: ONE_OR_NONE,
  marks: { layout: 'render-option-as-child' },
  options: [option('Maple Salt'), option('Smoked Paprika'), option('Garlic & Herb')],
};

/** The first side is chosen on the group's card, the second on the card of the nested group. */
export const twoSides = (picture: string): GroupRow => {
  // Takes the plain `SIDES` rows, which have no groups, so the nesting ends here and no third side
  // is offered.
  const second: GroupRow = {
    name: 'Second Side',
    rule: ONE,
    marks: { 'modifier-alt-text': 'Second side' },
    options: SIDES,
  };
  // "No Side" has no groups, so choosing it offers no second side. Sweet Corn leads to `second`
  // alone, while Maple-Salt Fries leads to `second` and then `seasoning`, because its name
  // includes "Fries".
  return {
    name: 'Sides',
    rule: ONE,
    marks: {
      layout: 'render-nested-options-as-sibling',
      'label-override-1': 'First Side',
      'label-override-2': 'Second Side',
    },
    picture,
    options: [
      option('No Side'),
      ...SIDES.map((side) => ({
        ...side,
        groups: side.name.includes('Fries') ? [second, seasoning] : [second],
      })),
    ],
  };
};
