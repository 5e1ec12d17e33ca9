import { convertToParamMap, Params } from '@angular/router';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { offerRoute, readOffer } from './offer-route';

const products = [
  { id: 5, name: 'Fries' },
  { id: 6, name: 'Shake' },
];
const menu = new Menu({ id: 1, categories: [{ id: 1, name: 'Sides', products }] } as object);
const place = new Restaurant({ id: 101, slug: 'main', menu });

const MENU = '/location/main/menu';
const OFFER = { offerId: '42' };

test.each<[string, Params, string?, Params?]>([
  ['without an offer', { selectAmount: '3' }],
  [
    'items still to pick',
    { ...OFFER, selectAmount: '3', bundle: 'b' },
    `${MENU}/select-item/42`,
    { applyOffer: true, selectAmount: 2, bundle: 'b' },
  ],
  [
    'items that need a choice',
    { ...OFFER, selectAmount: '2', overrideDefault: 'true' },
    `${MENU}/select-item/42`,
    { applyOffer: true, selectAmount: 1, overrideDefault: true },
  ],
  ['the last item picked', { ...OFFER, selectAmount: '1' }, '/order/my-bag/42'],
  [
    'two products to follow',
    { ...OFFER, nextProduct: ['5', '6'] },
    `${MENU}/sides/fries`,
    { offerId: '42', nextProduct: ['6'] },
  ],
  [
    'one product to follow',
    { ...OFFER, nextProduct: '6' },
    `${MENU}/sides/shake`,
    { offerId: '42', finalProduct: true },
  ],
  ['the final product', { ...OFFER, finalProduct: 'true' }, '/order/my-bag/42', { applyOffer: true }],
  ['a product that the menu lacks', { ...OFFER, nextProduct: ['9', '5'] }, '/order/my-bag/42', { applyOffer: true }],
])('after an add: %s', (_, query, address, queryParams) => {
  const next = offerRoute(readOffer(convertToParamMap(query)), place);
  expect(next?.path.join('/')).toBe(address);
  expect(next?.queryParams).toEqual(queryParams);
});
