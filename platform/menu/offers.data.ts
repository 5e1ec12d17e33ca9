/** A loyalty offer, with the chain-wide ids of its products. `menu-records.ts` adds the offer to their metadata. */
export interface OfferRow {
  id: number;
  name: string;
  text: string;
  terms: string;
  picture: string;
  key?: string;
  keyword?: string;
  primary?: number[];
  conditional?: number[];
  /** More primary products, with the extra role "override": the guest should choose their options. */
  override?: number[];
  /** All products of this category are primary. */
  category?: number;
  /** Days until the offer expires. */
  endsIn?: number;
  quantity?: number;
  /** Left out when the sample member gets the other offers. */
  gift?: boolean;
}

const ONCE = 'One offer per order. Not with coupons.';

export const OFFERS: OfferRow[] = [
  {
    id: 501,
    name: 'Free Fries',
    text: 'Hot, salty and on us.',
    terms: ONCE,
    picture: 'fries',
    key: 'freex',
    keyword: 'free-fries',
    primary: [1501],
    endsIn: 1,
  },
  {
    id: 502,
    name: 'Free Dessert',
    text: 'A cone, a cookie or a doughnut. You choose, we smile.',
    terms: ONCE,
    picture: 'doughnut',
    key: 'freex',
    keyword: 'free-dessert',
    primary: [1801, 1802, 1803],
    endsIn: 7,
  },
  {
    id: 503,
    name: '$4 Burger',
    text: 'A Maple Classic or a Double Cheddar for four dollars flat.',
    terms: ONCE,
    picture: 'maple-classic',
    key: 'x4',
    keyword: 'four-dollar-burger',
    primary: [1201],
    override: [1203],
    endsIn: 30,
  },
  {
    id: 504,
    name: 'Free Lemonade with a Tender Plate',
    text: 'Order the Tender Plate, and the lemonade is free.',
    terms: ONCE,
    picture: 'lemonade',
    key: 'freexwy',
    keyword: 'drink-with-plate',
    primary: [1705],
    conditional: [1401],
  },
  {
    id: 505,
    name: 'Two for One Sandwich',
    text: 'Buy one chicken sandwich, bring a friend one too.',
    terms: 'The cheaper one is free. ' + ONCE,
    picture: 'crispy-chicken',
    key: 'bogo',
    keyword: 'twin-sandwich',
    primary: [1301, 1302, 1303, 1304],
  },
  {
    id: 506,
    name: 'Pick Two, Save on One',
    text: 'Any two shakes or sundaes, the second at half price.',
    terms: 'Half off the cheaper one. ' + ONCE,
    picture: 'shake-maple',
    key: 'bogo2forChoice',
    keyword: 'pick-two',
    primary: [1701, 1702, 1703, 1704],
    override: [1804],
  },
  {
    id: 507,
    name: '20% Off Up to Three Sides',
    text: 'One for you, one to share, one for the road.',
    terms: ONCE,
    picture: 'onion-rings',
    key: 'uptox3',
    keyword: 'three-snacks',
    category: 15,
  },
  {
    id: 508,
    name: 'Family of Three',
    text: 'Three burgers, a quarter off all of them.',
    terms: ONCE,
    picture: 'double-cheddar',
    key: 'bundle3',
    keyword: 'family-three',
    primary: [1201, 1202, 1203, 1205, 1206, 1207],
  },
  {
    id: 509,
    name: 'Game Night Box',
    text: 'Onion rings, a cookie and a chocolate shake, a quarter off.',
    terms: ONCE,
    picture: 'sampler',
    key: 'bundlenochoice',
    keyword: 'game-night',
    primary: [1502, 1802, 1702],
  },
  {
    id: 510,
    name: '10% Off Everything',
    text: 'Whatever you are hungry for.',
    terms: ONCE,
    picture: 'gift',
    key: 'td',
    keyword: 'ten-off',
  },
  {
    id: 511,
    name: '$2 Off Your Order',
    text: 'A little something for coming by.',
    terms: ONCE,
    picture: 'star',
    quantity: 3,
  },
  {
    id: 512,
    name: 'Free Fries',
    text: 'You know the magic word.',
    terms: ONCE,
    picture: 'fries',
    key: 'freex',
    keyword: 'free-fries',
    primary: [1501],
    endsIn: 14,
    gift: true,
  },
  {
    id: 513,
    name: 'Birthday Cookie',
    text: 'Show your code at the counter. Candle not included.',
    terms: ONCE,
    picture: 'cookie',
    endsIn: 14,
    gift: true,
  },
];

/** `CODE_OFFER` is for a promotion code. `TILL_OFFER` can only be used at the till. */
export const WELCOME_OFFER = 501;
export const CODE_OFFER = 512;
export const TILL_OFFER = 513;

/** A reward for points, or a free one for the till. */
export interface RewardRow {
  id: number;
  price: number;
  name: string;
  text: string;
  picture: string;
  keyword: string;
  /** Chain-wide ids. The app adds these products to the bag, and one of them is free. */
  products?: number[];
  /** Discount in dollars if there are no `products`. */
  takesOff?: number;
  /** Whether requests for the reward's code are refused. */
  isUnavailable?: boolean;
}

export const REWARDS: RewardRow[] = [
  {
    id: 301,
    price: 150,
    name: 'Maple-Salt Fries',
    text: 'A regular fries, paid with Zivar.',
    picture: 'fries',
    keyword: 'freefries',
    products: [1501],
  },
  {
    id: 302,
    price: 150,
    name: '$3 Off',
    text: 'Three dollars off whatever is in your bag.',
    picture: 'cookie',
    keyword: 'threeoff',
    takesOff: 3,
  },
  {
    id: 303,
    price: 300,
    name: 'Any Shake',
    text: 'Maple, chocolate, strawberry or vanilla: up to $6 off.',
    picture: 'shake-strawberry',
    keyword: 'freeshake',
    takesOff: 6,
  },
  {
    id: 304,
    price: 300,
    name: 'Half a Dozen Nuggets',
    text: 'Golden, crunchy, gone in a minute: up to $6 off.',
    picture: 'nuggets',
    keyword: 'freenuggets',
    takesOff: 6,
  },
  {
    id: 305,
    price: 500,
    name: 'Any Combo',
    text: 'Burger, side and drink: up to $10 off.',
    picture: 'combo-smoky-bacon',
    keyword: 'freecombo',
    takesOff: 10,
    isUnavailable: true,
  },
];

/** A gift of the restaurant, which members can't buy. */
export const FREE_REWARD: RewardRow = {
  id: 399,
  price: 0,
  name: 'Coffee on the House',
  text: 'You looked like you could use one.',
  picture: 'coffee',
  keyword: 'freecoffee',
};
