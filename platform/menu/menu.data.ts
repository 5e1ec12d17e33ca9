/*
 * Describes a sample restaurant menu as constants in a short row notation: categories hold
 * products, products hold groups, and groups hold options that may carry groups of their own.
 * Everything is built once at load, so a constant or helper has to stand above the category that
 * uses it. Groups and mark records are shared by reference between products, so code that reads
 * the rows must copy them before changing one. Products refer to each other by plain numbers, such
 * as the `combo` of a burger or the id inside a `product-add` string, and the compiler does not
 * check these links. The categories leave through two separate lists at the end.
 */
import {
  ANY,
  counted,
  MODAL,
  ONE,
  ONE_OR_NONE,
  option,
  RADIO_NOT_REQUIRED,
  RADIO_WITHOUT_LIMITS,
  RADIO_WITHOUT_MINIMUM,
  SIZE_BUTTONS,
  UP_TO_TWO,
  type CategoryRow,
  type GroupRow,
  type OptionRow,
} from './menu-rows';
import {
  bun,
  burgerSizes,
  cheese,
  comboSizes,
  dippingSauces,
  extraPatties,
  extras,
  sauce,
  sauceAmounts,
  toppings,
  twoSides,
} from './options.data';

/**
 * A complete `marks` record. A product with no other marks takes it as it is, while House Coffee
 * and Ice Water spread it because they add keys of their own.
 */
const VEGAN = { 'nutritional-icon-1': 'vegan' };
/**
 * Uses the same key as `VEGAN` and `GLUTEN_FREE`, so a product can carry one of the three. In `{
 * ...VEGETARIAN, ...GLUTEN_FREE }` the later spread wins and `vegetarian` is lost without an
 * error.
 */
const VEGETARIAN = { 'nutritional-icon-1': 'vegetarian' };
/**
 * Maple Bacon and Sweet Corn point to this very object, so a key added here shows up on both.
 * Garden Bowl spreads it into a new record and would pick up the key as well.
 */
const GLUTEN_FREE = { 'nutritional-icon-1': 'gluten-free' };

/**
 * Marks hold strings only, so opening times are JSON inside a string and flags are the text
 * 'true', not a boolean. The compiler cannot see a missing quote or bracket in them. The category
 * gives one window as an object, while Chicken & Waffle gives a list of two: weekdays until 10:30
 * and weekends until close. A reader of `availability` must accept both forms. The end time 10:30
 * also stands in the category's name and in the Chicken & Waffle string, so the three have to
 * change together.
 */
const breakfast: CategoryRow = {
  id: 10,
  name: 'Breakfast (Served until 10:30)',
  text: 'Good morning! Warm things first.',
  picture: 'pancakes',
  marks: { availability: '{"day":"everyday","startTime":"open","endTime":"10:30"}' },
  products: [
    {
      id: 1001,
      name: 'Sunrise Stack',
      text: 'Fried egg, maple bacon and melting cheddar in a soft brioche bun.',
      cost: 5.49,
      calories: 480,
      picture: 'sunrise-stack',
      contains: 'Egg, Milk, Wheat',
      protein: 24,
      groups: [cheese, dippingSauces(UP_TO_TWO)],
    },
    {
      id: 1002,
      name: 'Pancake Stack',
      text: 'Three fluffy pancakes, a pat of butter and real maple syrup.',
      cost: 5.99,
      calories: [620, 780],
      picture: 'pancakes',
      contains: 'Egg, Milk, Wheat',
      marks: VEGETARIAN,
      groups: [
        {
          name: 'On Top',
          rule: UP_TO_TWO,
          marks: MODAL,
          picture: 'butter',
          options: [
            option('More Maple Syrup', 0, 100, 'honey'),
            option('Strawberries', 0.9, 20, 'strawberry'),
            option('Chocolate Chips', 0.6, 80, 'chocolate'),
          ],
        },
      ],
    },
    {
      id: 1003,
      name: 'Golden Waffle',
      text: 'Crisp outside, cloud inside, butter in every square.',
      cost: 4.99,
      calories: 510,
      picture: 'waffle',
      contains: 'Egg, Milk, Wheat',
      marks: VEGETARIAN,
    },
    {
      id: 1004,
      name: 'Chicken & Waffle',
      text: 'A crunchy drumstick on a golden waffle. On weekends we serve it all day.',
      cost: 7.49,
      calories: 790,
      picture: 'chicken-waffle',
      contains: 'Egg, Milk, Wheat',
      marks: {
        availability:
          '[{"day":"weekdays","startTime":"open","endTime":"10:30"},{"day":"weekends","startTime":"open","endTime":"close"}]',
      },
    },
    {
      id: 1005,
      name: 'Maple Bacon',
      text: 'Four strips, slowly glazed. Sharing is up to you.',
      cost: 2.99,
      calories: 180,
      picture: 'bacon',
      marks: GLUTEN_FREE,
    },
    {
      id: 1006,
      name: 'House Coffee',
      text: 'Freshly brewed, and as dark as 6 a.m. in November.',
      cost: 1.99,
      calories: 5,
      picture: 'coffee',
      marks: {
        ...VEGAN,
        'auto-add': 'true',
        'pdp-layout': 'product_image_left',
        'roast-data': '[{"key":"dark","value":"Dark Roast"}]',
      },
    },
  ],
};

/** With small fries and water, or with the largest of everything. */
const combo = (id: number, burger: string, picture: string, cost: number, calories: number, text: string) => ({
  id,
  name: `${burger} Combo`,
  text,
  cost,
  calories: [calories + 150, calories + 980] as [number, number],
  picture: `combo-${picture}`,
  contains: 'Milk, Wheat',
});

/**
 * Each entry spreads the fields from `combo` and then adds its own group. The calories passed in
 * are those of the burger alone: 560 for Maple Classic becomes the range 710 to 1540. They are
 * copied by hand from `burgers` and `sandwiches`, as are the two topping names, so a change there
 * must be repeated here. Costs are also written out, and each is 3 above the single product, such
 * as 6.49 and 9.49. The cast in `combo` is needed because its return type is inferred, and a plain
 * array would become `number[]`, which `Calories` does not accept.
 */
const combos: CategoryRow = {
  id: 11,
  name: 'Combos',
  text: 'Something warm, something crunchy, something cold.',
  picture: 'combo-maple-classic',
  products: [
    {
      ...combo(
        1101,
        'Maple Classic',
        'maple-classic',
        9.49,
        560,
        'Our first burger with a side and a drink. Dinner, done.',
      ),
      groups: [comboSizes(toppings('Lettuce', 'Tomato'))],
    },
    {
      ...combo(1102, 'Smoky Bacon', 'smoky-bacon', 10.99, 710, 'Smoke, salt and something cold to put out the fire.'),
      groups: [comboSizes(toppings('Pickles', 'Red Onion'))],
    },
    {
      ...combo(1103, 'Double Cheddar', 'double-cheddar', 11.49, 840, 'Twice the cheddar, plus a side for balance.'),
      groups: [comboSizes(toppings('Pickles', 'Lettuce'))],
    },
    {
      ...combo(1104, 'Triple Timber', 'triple', 13.99, 1120, 'For days that began before sunrise.'),
      groups: [comboSizes(toppings('Lettuce', 'Tomato'))],
    },
    {
      ...combo(1105, 'Garden Stack', 'garden-stack', 9.99, 470, 'All the crunch of the garden, and then some fries.'),
      groups: [comboSizes(toppings('Lettuce', 'Tomato'))],
    },
    {
      ...combo(1106, 'Crispy Chicken', 'crispy-chicken', 9.99, 610, 'Crunch, crunch, sip. Repeat.'),
      groups: [comboSizes(toppings('Lettuce', 'Pickles'))],
    },
    {
      ...combo(
        1107,
        'Hot Honey Chicken',
        'hot-honey-chicken',
        10.49,
        660,
        'Sweet heat with a cold drink close at hand.',
      ),
      groups: [comboSizes(toppings('Pickles', 'Red Onion'))],
    },
  ],
};

/**
 * The first five burgers point to their combos by id, 1201 to 1101 and so on up to 1205. The last
 * three have no `combo`. Groups such as `bun` and `sauce` are the same objects in several burgers,
 * whereas `toppings` is called for each burger with the names that belong to it. Smoky Bacon
 * differs in shape: it has one group at the top, and its cheese, sauce and toppings are handed to
 * `burgerSizes` instead of standing beside it. Code that looks for a group must therefore not
 * expect it at the top level.
 */
const burgers: CategoryRow = {
  id: 12,
  name: 'Burgers',
  text: 'Seared to order, wrapped in paper, best with both hands.',
  picture: 'smoky-bacon',
  products: [
    {
      id: 1201,
      name: 'Maple Classic',
      text: 'Beef, aged cheddar, lettuce, tomato and maple mustard. Where it all began.',
      cost: 6.49,
      calories: 560,
      picture: 'maple-classic',
      contains: 'Milk, Mustard, Wheat',
      protein: 29,
      combo: 1101,
      groups: [bun, cheese, sauce, extras, toppings('Lettuce', 'Tomato')],
    },
    {
      id: 1202,
      name: 'Smoky Bacon',
      text: 'Slow-smoked bacon, aged cheddar and a maple glaze.',
      cost: 7.99,
      calories: 710,
      picture: 'smoky-bacon',
      contains: 'Milk, Mustard, Wheat',
      protein: 36,
      combo: 1102,
      marks: { featured: 'true', display: 'featured' },
      groups: [burgerSizes(cheese, sauce, toppings('Pickles', 'Red Onion'))],
    },
    {
      id: 1203,
      name: 'Double Cheddar',
      text: 'Two patties, two slices, no regrets.',
      cost: 8.49,
      calories: 840,
      picture: 'double-cheddar',
      contains: 'Milk, Wheat',
      protein: 48,
      combo: 1103,
      groups: [bun, sauce, extras, toppings('Pickles', 'Lettuce')],
    },
    {
      id: 1204,
      name: 'Triple Timber',
      text: 'As tall as we can stack it. Bacon in the middle holds it together.',
      cost: 10.99,
      calories: 1120,
      picture: 'triple',
      contains: 'Milk, Mustard, Wheat',
      protein: 67,
      combo: 1104,
      groups: [bun, extraPatties, sauce, toppings('Lettuce', 'Tomato')],
    },
    {
      id: 1205,
      name: 'Garden Stack',
      text: 'A crispy vegetable patty between two layers of fresh green.',
      cost: 6.99,
      calories: 470,
      picture: 'garden-stack',
      contains: 'Soy, Wheat',
      protein: 17,
      combo: 1105,
      marks: VEGETARIAN,
      groups: [bun, cheese, extras, toppings('Lettuce', 'Tomato')],
    },
    {
      id: 1206,
      name: 'Sunny Side',
      text: 'Beef, cheddar and a fried egg that makes its own sauce.',
      cost: 7.79,
      calories: 690,
      picture: 'sunny-side',
      contains: 'Egg, Milk, Wheat',
      protein: 35,
      marks: { 'is-specials': 'true' },
      groups: [bun, sauce, extras, toppings('Pickles', 'Red Onion')],
    },
    {
      id: 1207,
      name: 'Little Leaf',
      text: 'One patty, one slice of cheddar, one happy person.',
      cost: 3.99,
      calories: 340,
      picture: 'little-leaf',
      contains: 'Milk, Wheat',
      protein: 18,
      groups: [cheese, toppings('Pickles', 'Tomato')],
    },
    {
      id: 1208,
      name: 'The Unwrapped',
      text: 'Maple-glazed beef and bacon, served in its open paper. Only while the leaves are red.',
      cost: 8.99,
      calories: 780,
      picture: 'unwrapped',
      contains: 'Milk, Mustard, Wheat',
      protein: 38,
      marks: { 'seasonal-icon': 'yes', featured: 'true', 'is-specials': 'true', 'pdp-layout': 'product_image_top' },
      groups: [cheese, sauce, toppings('Pickles', 'Red Onion')],
    },
  ],
};

/** A price that hides below an option that costs nothing itself. */
const toasting: GroupRow = {
  name: 'Toasting',
  rule: ONE,
  marks: MODAL,
  picture: 'bread',
  options: [
    option('Lightly Toasted', 0, null, 'bread', { chosen: true }),
    option('Toasted in Maple Butter', 0, 60, 'butter', {
      groups: [{ name: 'Hidden Prep', rule: ANY, options: [option('Butter', 0.5, null, undefined, { chosen: true })] }],
    }),
  ],
};

/**
 * The combo ids go on from those of the burgers, 1301 to 1106 and 1302 to 1107, so a combo's id
 * cannot be worked out from the product's id. In Cheddar Melt Chicken, choosing the maple butter
 * costs 0 by itself, but the butter below it is chosen by default and costs 0.5, which makes 7.79
 * + 0.5 = 8.29. A total that adds up the first level alone would miss it. Grilled Cheese writes
 * out its own buns instead of using the shared `bun`, so changes to that group do not reach it.
 */
const sandwiches: CategoryRow = {
  id: 13,
  name: 'Sandwiches',
  text: 'Hand-breaded, crunchy to the last bite.',
  picture: 'crispy-chicken',
  products: [
    {
      id: 1301,
      name: 'Crispy Chicken',
      text: 'Buttermilk chicken, pickles and lettuce. You will hear the crunch.',
      cost: 6.99,
      calories: 610,
      picture: 'crispy-chicken',
      contains: 'Egg, Milk, Wheat',
      protein: 31,
      combo: 1106,
      groups: [sauceAmounts('Garlic Mayo'), toppings('Lettuce', 'Pickles')],
    },
    {
      id: 1302,
      name: 'Hot Honey Chicken',
      text: 'Sweet first, then the heat. Then another bite.',
      cost: 7.49,
      calories: 660,
      picture: 'hot-honey-chicken',
      contains: 'Egg, Milk, Wheat',
      protein: 31,
      combo: 1107,
      marks: { featured: 'true' },
      groups: [sauceAmounts('Hot Honey', 'Garlic Mayo'), toppings('Pickles', 'Red Onion')],
    },
    {
      id: 1303,
      name: 'Chicken Club',
      text: 'Crispy chicken, tomato, lettuce and a strip of smoky bacon.',
      cost: 8.29,
      calories: 740,
      picture: 'chicken-club',
      contains: 'Egg, Milk, Wheat',
      protein: 38,
      groups: [sauceAmounts('Garlic Mayo'), cheese, toppings('Lettuce', 'Tomato')],
    },
    {
      id: 1304,
      name: 'Cheddar Melt Chicken',
      text: 'Crispy chicken under a blanket of aged cheddar, in a brioche bun.',
      cost: 7.79,
      calories: 720,
      picture: 'cheddar-melt',
      contains: 'Egg, Milk, Wheat',
      protein: 36,
      groups: [toasting, sauceAmounts('Garlic Mayo')],
    },
    {
      id: 1305,
      name: 'Double Crunch',
      text: 'Two fillets. Because one is over so quickly.',
      cost: 9.49,
      calories: 930,
      picture: 'double-crunch',
      contains: 'Egg, Milk, Wheat',
      protein: 55,
      groups: [sauceAmounts('Hot Honey'), toppings('Lettuce', 'Pickles')],
    },
    {
      id: 1306,
      name: 'Grilled Cheese',
      text: 'Cheddar at its meltiest. It does not travel well, so come and get it.',
      cost: 4.99,
      calories: 450,
      picture: 'grilled-cheese',
      contains: 'Milk, Wheat',
      protein: 16,
      marks: VEGETARIAN,
      notFor: ['delivery'],
      groups: [
        {
          name: 'Choose Your Bun',
          rule: ONE,
          options: [
            option('Brioche', 0, 240, 'bread', { chosen: true }),
            option('Sesame', 0, 210, 'bread'),
            option('Gluten-Free', 1.2, 190, 'bread'),
          ],
        },
      ],
    },
  ],
};

/**
 * The side is passed to `twoSides` as a lower-case key such as 'onion-rings', in the form of the
 * picture names, and not as the display name 'Onion Rings'. The parameter decides what differs
 * between plates, so each plate makes its own call. The calorie ranges put the lower number first
 * and span 820 in each row, such as 640 to 1460 for the Tender Plate. Whoever corrects one end
 * should look at the other too. No cast is needed for the pairs, because the type on the constant
 * already makes them tuples.
 */
const plates: CategoryRow = {
  id: 14,
  name: 'Plates',
  text: 'A proper meal: one main thing and two sides.',
  picture: 'tender-plate',
  products: [
    {
      id: 1401,
      name: 'Tender Plate',
      text: 'Four chicken tenders, hand-breaded this morning.',
      cost: 9.99,
      calories: [640, 1460],
      picture: 'tender-plate',
      contains: 'Egg, Milk, Wheat',
      protein: 42,
      groups: [twoSides('fries'), dippingSauces(UP_TO_TWO)],
    },
    {
      id: 1402,
      name: 'Drumstick Plate',
      text: 'Three drumsticks with a maple-pepper crust.',
      cost: 10.49,
      calories: [710, 1530],
      picture: 'drumstick-plate',
      contains: 'Wheat',
      protein: 46,
      groups: [twoSides('corn'), dippingSauces(UP_TO_TWO)],
    },
    {
      id: 1403,
      name: 'Nugget Plate',
      text: 'Ten golden nuggets. Count them, we dare you.',
      cost: 8.99,
      calories: [590, 1410],
      picture: 'nugget-plate',
      contains: 'Egg, Milk, Wheat',
      protein: 33,
      groups: [twoSides('fries')],
    },
    {
      id: 1404,
      name: 'Burger Plate',
      text: 'A Maple Classic that brought company.',
      cost: 10.99,
      calories: [700, 1520],
      picture: 'burger-plate',
      contains: 'Milk, Mustard, Wheat',
      protein: 33,
      groups: [twoSides('onion-rings')],
    },
    {
      id: 1405,
      name: 'Garden Plate',
      text: 'Sweet corn, a big salad and whatever else you like.',
      cost: 8.49,
      calories: [320, 1140],
      picture: 'garden-plate',
      marks: VEGETARIAN,
      groups: [twoSides('salad')],
    },
  ],
};

/**
 * Half & Half Fries uses this array itself, while Sampler for Five spreads it into a longer one. A
 * new row here appears in both products, but a row pushed on after load would reach the first
 * alone. The costs are extra charges for one portion within a box and not the prices of the sides
 * with the same names. The calories repeat those of products 1501, 1502 and 1504 by hand.
 */
const fryHalves: OptionRow[] = [
  option('Maple-Salt Fries', 0, 340, 'fries'),
  option('Onion Rings', 0.3, 410, 'onion-rings'),
  option('Golden Nuggets', 0.6, 300, 'nuggets'),
];

/**
 * The quantity rules are easiest to read with numbers. Golden Nuggets has `counted(4, 2, 6, 4)`:
 * two to six dips, at most four of one kind, so 4 + 2 is allowed and six of one is not. Its hint
 * repeats the minimum of 2 as text and must follow it. Half & Half needs exactly two portions,
 * either both of one option or one each of two. The Sampler needs exactly five, from five of one
 * option to one of each. It also sets `auto-add` to 'false' where the category says 'true'. The
 * string in Crispy Tenders names product 1901, which is defined in `sauces`.
 */
const sides: CategoryRow = {
  id: 15,
  name: 'Sides',
  text: 'Small boxes that never make it home.',
  picture: 'fries',
  marks: { 'auto-add': 'true' },
  products: [
    {
      id: 1501,
      name: 'Maple-Salt Fries',
      text: 'Thin, hot and dusted with our maple salt.',
      cost: 2.99,
      calories: 340,
      picture: 'fries',
      marks: VEGAN,
      groups: [
        {
          name: 'Size',
          rule: ONE,
          marks: SIZE_BUTTONS,
          options: [option('Regular', 0, null, undefined, { chosen: true }), option('Large', 1, 150)],
        },
      ],
    },
    {
      id: 1502,
      name: 'Onion Rings',
      text: 'Thick-cut sweet onions in a crackling crust.',
      cost: 3.49,
      calories: 410,
      picture: 'onion-rings',
      contains: 'Wheat',
      marks: VEGETARIAN,
    },
    {
      id: 1503,
      name: 'Sweet Corn',
      text: 'On the cob, with a little butter if you like.',
      cost: 2.79,
      calories: 150,
      picture: 'corn',
      marks: GLUTEN_FREE,
      groups: [{ name: 'Butter', rule: ANY, options: [option('With Butter', 0, 70, 'butter')] }],
    },
    {
      id: 1504,
      name: 'Golden Nuggets',
      text: 'Six crunchy bites and two dips to fight over.',
      cost: 4.29,
      calories: 300,
      picture: 'nuggets',
      contains: 'Egg, Milk, Wheat',
      protein: 15,
      marks: { 'ordering-tag': 'crispy golden snack' },
      groups: [{ ...dippingSauces(counted(4, 2, 6, 4), 'Hot Honey', 'Smoky Ketchup'), hint: 'Choose at least 2' }],
    },
    {
      id: 1505,
      name: 'Crispy Tenders',
      text: 'Three tenders, and a Hot Honey that comes along by itself.',
      cost: 5.49,
      calories: 430,
      picture: 'tenders',
      contains: 'Egg, Milk, Wheat',
      protein: 28,
      marks: { 'product-add': '[{"chainproductid":1901,"quantity":1,"choices":[]}]' },
    },
    {
      id: 1506,
      name: 'Half & Half Fries',
      text: 'Two favourites in one box. Nobody has to decide.',
      cost: 3.99,
      calories: null,
      picture: 'half-and-half',
      groups: [
        {
          name: 'Your Halves',
          rule: counted(2, 2, 2, 2),
          marks: { ...MODAL, sides: 'half-whole' },
          picture: 'fries',
          hint: 'One whole box or two halves',
          options: fryHalves,
        },
      ],
    },
    {
      id: 1507,
      name: 'Sampler for Five',
      text: 'Five portions, shared out between the things you like.',
      cost: 14.99,
      calories: [1350, 2050],
      picture: 'sampler',
      contains: 'Egg, Milk, Wheat',
      marks: { 'auto-add': 'false' },
      groups: [
        {
          name: 'Share It Out',
          rule: counted(5, 5, 5, 5),
          marks: { ...MODAL, distribute: 'auto' },
          picture: 'nuggets',
          options: [...fryHalves, option('Crispy Tenders', 0.8, 290, 'tenders'), option('Sweet Corn', 0, 150, 'corn')],
        },
      ],
    },
  ],
};

/**
 * Four products share this array and differ in the rule of the group around it. Three use
 * different spellings of "choose one", and Garden Bowl lets the guest go without. No row is
 * chosen, so none of them starts with a dressing. Setting `chosen` here would give all four the
 * same default. To preselect one for a single product, use the `chosen` helper from
 * `menu-rows.ts`, which returns new rows and leaves these as they are.
 */
const DRESSINGS: OptionRow[] = [
  option('Maple Vinaigrette', 0, 90, 'honey'),
  option('Buttermilk Ranch', 0, 140, 'milk'),
  option('Lemon & Oil', 0, 70, 'lemon'),
];

/** A choice inside a choice inside a choice. */
const bowlBase: GroupRow = {
  name: 'Base',
  rule: ONE,
  picture: 'rice',
  options: [
    option('Mixed Greens', 0, 40, 'lettuce'),
    option('Warm Grains', 0, 210, 'rice', {
      groups: [
        {
          name: 'Which Grain?',
          rule: ONE,
          options: [
            option('Quinoa', 0.5, 20, 'rice'),
            option('Wild Rice', 0, null, 'rice', {
              groups: [
                {
                  name: 'Cooked In',
                  rule: ONE,
                  options: [option('Vegetable Broth'), option('Maple Butter', 0.4, 60, 'butter')],
                },
              ],
            }),
          ],
        },
      ],
    }),
  ],
};

/**
 * Garden Bowl has the deepest nesting: Warm Grains, then Wild Rice, then Maple Butter. The first
 * two cost nothing and the last costs 0.4, so the price goes from 7.99 to 8.39, and a walk over
 * the options has to follow every level. Its Good Things group writes its rule in place, since no
 * constant stands for three: with four options, at least one stays out. Kitchen Notes is marked
 * hidden, yet its one option is chosen by default, so the default selection contains a row that
 * the guest has not picked. Twin Bowl counts like Half & Half Fries, with two portions in total.
 */
const salads: CategoryRow = {
  id: 16,
  name: 'Salads & Bowls',
  text: 'Crunch of the other kind.',
  picture: 'salad',
  products: [
    {
      id: 1601,
      name: 'Maple Harvest Salad',
      text: 'Greens, roasted corn, tomato and toasted seeds.',
      cost: 7.49,
      calories: 320,
      picture: 'salad',
      marks: VEGAN,
      groups: [{ name: 'Dressing', rule: RADIO_WITHOUT_LIMITS, options: DRESSINGS }],
    },
    {
      id: 1602,
      name: 'Crispy Chicken Salad',
      text: 'Warm tenders on cold greens. It just works.',
      cost: 8.99,
      calories: 540,
      picture: 'chicken-salad',
      contains: 'Egg, Milk, Wheat',
      protein: 34,
      groups: [{ name: 'Dressing', rule: RADIO_NOT_REQUIRED, options: DRESSINGS }],
    },
    {
      id: 1603,
      name: 'Farmhouse Salad',
      text: 'Cheddar, avocado and egg, as generous as Grandma.',
      cost: 8.49,
      calories: 460,
      picture: 'farmhouse-salad',
      contains: 'Egg, Milk',
      marks: VEGETARIAN,
      groups: [{ name: 'Dressing', rule: RADIO_WITHOUT_MINIMUM, options: DRESSINGS }],
    },
    {
      id: 1604,
      name: 'Garden Bowl',
      text: 'Build it from the ground up: a base, something green, something good.',
      cost: 7.99,
      calories: [180, 560],
      picture: 'garden-bowl',
      marks: { ...GLUTEN_FREE, 'pdp-form': 'accordion' },
      groups: [
        bowlBase,
        {
          name: 'Good Things',
          rule: { maxselects: 3 },
          options: [
            option('Avocado', 1.5, 80, 'avocado', {
              marks: {
                description: 'Half of one, sliced when you order.',
                'nutritional-data': '[{"name":"Fiber","value":"5 g"},{"name":"Protein","value":"1 g"}]',
              },
            }),
            option('Carrots', 0, 20, 'carrot'),
            option('Mushrooms', 0, 25, 'mushroom'),
            option('Sweet Corn', 0, 60, 'corn'),
          ],
        },
        { name: 'Dressing', rule: ONE_OR_NONE, options: DRESSINGS },
        {
          name: 'Kitchen Notes',
          rule: ANY,
          marks: { display: 'hidden' },
          options: [option('Fresh Batch', 0, null, undefined, { chosen: true })],
        },
      ],
    },
    {
      id: 1605,
      name: 'Twin Bowl',
      text: 'Two salads side by side, each in its own half.',
      cost: 9.49,
      calories: [300, 520],
      picture: 'twin-bowl',
      marks: VEGETARIAN,
      groups: [
        {
          name: 'Both Sides',
          rule: counted(2, 2, 2, 2),
          marks: { ...MODAL, sides: 'half-side' },
          picture: 'salad',
          options: [
            option('Harvest Greens', 0, 150, 'salad'),
            option('Corn & Pepper', 0, 190, 'corn'),
            option('Avocado & Lemon', 0.8, 240, 'avocado'),
          ],
        },
      ],
    },
  ],
};

/**
 * The flavour makes both the name and the picture: 'Maple' gives 'Maple Shake' and 'shake-maple'.
 * It should be a single word, as 'Hot Honey' would give a picture name with a space in it. `more`
 * is spread last, so its fields replace the ones above as a whole: passing `groups` would drop
 * Make It Special instead of adding to it. Its type is inferred from the default `{}`, so the
 * compiler does not report a misspelled field. Each call builds new groups, so shakes do not share
 * option rows.
 */
const shake = (id: number, flavour: string, cost: number, calories: number, text: string, more = {}) => ({
  id,
  name: `${flavour} Shake`,
  text,
  cost,
  calories,
  picture: `shake-${flavour.toLowerCase()}`,
  contains: 'Milk',
  groups: [
    {
      name: 'Make It Special',
      rule: ANY,
      options: [
        option('Whipped Cream', 0, 50, 'milk', { chosen: true }),
        option('Maple Drizzle', 0.6, 60, 'honey', {
          marks: { 'flavor-preference-data': '[{"key":"sweet","value":"Sweet"}]' },
        }),
        option('Crushed Cookie', 0.7, 90, 'cookie'),
      ],
    },
  ],
  ...more,
});

/**
 * Zero and null mean different things here. Ice Water has 0 calories and a cost of 0, both known
 * values, while the calories of Iced Tea are null, which means unknown. A check such as `if
 * (calories)` would treat the two alike. Of the four shakes, Maple alone passes extra fields. The
 * pictures made for the Vanilla and Strawberry shakes are also used by options of the Maple
 * Sundae, so renaming one of those flavours leaves the sundae with the old picture name.
 */
const drinks: CategoryRow = {
  id: 17,
  name: 'Drinks & Shakes (16 oz.)',
  text: 'Shaken, poured or simply cold.',
  picture: 'shake-maple',
  products: [
    shake(1701, 'Maple', 4.49, 620, 'Vanilla ice cream and real maple syrup, spun until thick.', {
      marks: { featured: 'true' },
    }),
    shake(1702, 'Chocolate', 4.49, 640, 'Dark, deep and gone before you know it.'),
    shake(1703, 'Strawberry', 4.49, 590, 'Tastes like the first warm day of June.'),
    shake(1704, 'Vanilla', 4.29, 580, 'Plain? Never. Simply very good.'),
    {
      id: 1705,
      name: 'Lemonade',
      text: 'Squeezed, stirred and a little sour on purpose.',
      cost: 2.49,
      calories: [160, 200],
      picture: 'lemonade',
      marks: VEGAN,
    },
    {
      id: 1706,
      name: 'Iced Tea',
      text: 'Brewed here every morning, poured over a lot of ice.',
      cost: 2.19,
      calories: null,
      picture: 'iced-tea',
      marks: { 'pdp-layout': 'modal' },
    },
    {
      id: 1707,
      name: 'Ice Water',
      text: 'On the house.',
      cost: 0,
      calories: 0,
      picture: 'water',
      marks: { ...VEGAN, 'auto-add': 'true' },
    },
  ],
};

/**
 * Spread first in the desserts, so a product could still replace the layout with a later key.
 * House Coffee spells out the same value because `breakfast` is built further up, where this
 * constant cannot be read yet.
 */
const IMAGE_LEFT = { 'pdp-layout': 'product_image_left' };

/**
 * Several marks hold JSON lists, even for a single entry, as in `roast-data`. Inside the
 * availability of Syrup Season Pie, `storeIds` is one string with commas and not a list, so it has
 * to be split after parsing. Its start at 11:00 is repeated as words in
 * `exclusive-order-time-info`, and both must change together. In Maple Sundae, the flavours hang
 * below Mixed Scoops and have an upper limit but no minimum, so choosing none is valid. Strawberry
 * with Maple adds 0 + 0.3, which makes 4.79.
 */
const desserts: CategoryRow = {
  id: 18,
  name: 'Desserts',
  text: 'There is always room.',
  picture: 'doughnut',
  products: [
    {
      id: 1801,
      name: 'Maple Cone',
      text: 'Soft ice cream with a swirl that leans a little.',
      cost: 2.49,
      calories: 230,
      picture: 'cone',
      contains: 'Milk, Wheat',
      marks: { ...IMAGE_LEFT, 'flavor-preference-data': '[{"key":"sweet","value":"Sweet"}]', 'auto-add': 'true' },
    },
    {
      id: 1802,
      name: 'Chocolate Chip Cookie',
      text: 'Baked on the hour, soft in the middle.',
      cost: 1.79,
      calories: 260,
      picture: 'cookie',
      contains: 'Egg, Milk, Wheat',
      marks: { ...IMAGE_LEFT, 'auto-add': 'true' },
    },
    {
      id: 1803,
      name: 'Mocha Doughnut',
      text: 'Coffee glaze under a mess of sprinkles.',
      cost: 2.29,
      calories: 310,
      picture: 'doughnut',
      contains: 'Egg, Milk, Wheat',
      marks: {
        ...IMAGE_LEFT,
        'auto-add': 'true',
        'featured-button-data': '[{"value":"New"}]',
        'flavor-preference-data': '[{"key":"bold","value":"Bold"}]',
        'roast-data': '[{"key":"dark","value":"Dark Roast"}]',
      },
    },
    {
      id: 1804,
      name: 'Maple Sundae',
      text: 'Three scoops, warm syrup, one long spoon.',
      cost: 4.49,
      calories: [480, 620],
      picture: 'sundae',
      contains: 'Milk',
      marks: IMAGE_LEFT,
      groups: [
        {
          name: 'Scoops',
          rule: ONE,
          options: [
            option('All Vanilla', 0, null, 'shake-vanilla', { chosen: true }),
            option('Mixed Scoops', 0, 60, 'shake-strawberry', {
              groups: [
                {
                  name: 'Flavours',
                  rule: UP_TO_TWO,
                  options: [
                    option('Strawberry', 0, 40, 'strawberry'),
                    option('Chocolate', 0, 60, 'chocolate'),
                    option('Maple', 0.3, 50, 'honey'),
                  ],
                },
              ],
            }),
          ],
        },
      ],
    },
    {
      id: 1805,
      name: 'Syrup Season Pie',
      text: 'Warm maple pie from the first syrup of the year.',
      cost: 3.99,
      calories: 420,
      picture: 'pie',
      contains: 'Egg, Milk, Wheat',
      marks: {
        ...IMAGE_LEFT,
        'product-type': 'exclusive',
        'exclusive-description': 'Only in the app, only while the syrup lasts.',
        'exclusive-order-time-info': 'Order it any day from 11 a.m.',
        availability: '{"day":"everyday","startTime":"11:00","endTime":"close","storeIds":"7101,7102,7103,7105,7110"}',
      },
    },
  ],
};

/**
 * Id 1901 must stay with Hot Honey, because Crispy Tenders names it inside a JSON string that no
 * compiler follows. The sauce groups of other products use names instead, such as 'Garlic Mayo' in
 * `sandwiches`, so renaming a sauce here does not rename it there. `most` limits each sauce
 * separately to six per basket, so six of one sauce do not use up the allowance of another.
 */
const sauces: CategoryRow = {
  id: 19,
  name: 'Sauces & Extras',
  text: 'The little things that make people fight over the last nugget.',
  picture: 'honey',
  marks: { 'auto-add': 'true' },
  products: [
    {
      id: 1901,
      name: 'Hot Honey',
      text: 'Sticky, sweet, then surprisingly warm.',
      cost: 0.6,
      calories: 70,
      picture: 'honey',
      most: 6,
    },
    {
      id: 1902,
      name: 'Smoky Ketchup',
      text: 'Tomatoes that sat by the campfire.',
      cost: 0.4,
      calories: 30,
      picture: 'ketchup',
      most: 6,
      marks: VEGAN,
    },
    {
      id: 1903,
      name: 'Cheddar Dip',
      text: 'Warm, golden, endlessly useful.',
      cost: 0.9,
      calories: 90,
      picture: 'cheese',
      most: 6,
      contains: 'Milk',
    },
    {
      id: 1904,
      name: 'Garlic Mayo',
      text: 'For fries, and for people who share the breath.',
      cost: 0.5,
      calories: 110,
      picture: 'garlic',
      most: 6,
      contains: 'Egg',
    },
  ],
};

/**
 * The category is part of `CATEGORIES` like the others, and the `hidden` mark is what sets it
 * apart. Code that lists categories has to read that mark itself. Neither the category nor its
 * products have a picture, so this is also the place where a missing picture shows up. The
 * Lumberjack uses the same `bowlBase` object as Garden Bowl, so a change to the base affects both.
 * Its availability names days as 'Mon,Tue', a third form beside 'everyday' and 'weekdays'.
 */
const secretMenu: CategoryRow = {
  id: 20,
  name: 'Secret Menu',
  text: 'You did not hear it from us.',
  marks: { hidden: 'true' },
  products: [
    {
      id: 2001,
      name: 'The Lumberjack',
      text: 'Pancakes where the bun should be. On quiet days only.',
      cost: 9.99,
      calories: 1180,
      marks: { availability: '{"day":"Mon,Tue","startTime":"open","endTime":"close"}', 'pdp-form': 'accordion' },
      groups: [bowlBase],
    },
    {
      id: 2002,
      name: 'Shake on the Rocks',
      text: 'A maple shake poured over iced coffee. Trust us.',
      cost: 4.99,
      calories: 590,
    },
  ],
};

/**
 * Donations are ordinary product rows, told apart by the `type` mark of their category and not by
 * a field of their own. Calories are null because the field is required and there is nothing to
 * state. Five meals cost 10 because one costs 2, but both prices are written by hand, so a new
 * price for one meal has to be worked into the other.
 */
const charity: CategoryRow = {
  id: 21,
  name: 'Charity',
  text: 'Warm meals for neighbours who need one.',
  picture: 'gift',
  marks: { display: 'hidden', hidden: 'true', type: 'donations', layout: 'show-products' },
  products: [
    {
      id: 2101,
      name: 'Share a Warm Meal',
      text: 'One meal for a neighbour.',
      cost: 2,
      calories: null,
      picture: 'gift',
    },
    {
      id: 2102,
      name: 'Fill a Table',
      text: 'Five meals for the kitchen next door.',
      cost: 10,
      calories: null,
      picture: 'gift',
    },
  ],
};

/** In the order of the menu. */
export const CATEGORIES: CategoryRow[] = [
  breakfast,
  combos,
  burgers,
  sandwiches,
  plates,
  sides,
  salads,
  drinks,
  desserts,
  sauces,
  secretMenu,
  charity,
];

/**
 * Kept apart from `CATEGORIES`, so a search for a product id in that list does not find 2201 or
 * 2202. Ids go on from the last category there, 21, and must stay unique across both lists if they
 * are ever joined. It is an array despite its single entry, which lets the same code handle both
 * exports. The items cost 0, so a cost of zero must not be taken for a missing price.
 */
export const SINGLE_USE: CategoryRow[] = [
  {
    id: 22,
    name: 'Utensils',
    text: 'Only if you need them.',
    picture: 'cutlery',
    products: [
      { id: 2201, name: 'Fork, Knife & Napkins', text: 'Made of birch.', cost: 0, calories: null, picture: 'cutlery' },
      { id: 2202, name: 'Straw', text: 'Made of paper.', cost: 0, calories: null, picture: 'soda' },
    ],
  },
];
