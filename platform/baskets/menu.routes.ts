/*
 * Serves a restaurant's menu, the options of a product, the disclaimers and two lists of
 * suggestions. The first three need only the id in the path. The suggestions start from the basket
 * in the query: it determines the store, whose own product ids are then derived from ids that hold
 * for the whole chain.
 */
import type { FastifyInstance } from 'fastify';

import { wallClock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { Category, Product } from '../ground/records';
import type { Platform } from '../ground/state';
import { menuOf, optionGroupsOf, productById } from '../menu/menu';
import { productIdAt } from '../menu/menu-ids';
import { PICTURES } from '../menu/menu-records';
import { BAG_SUGGESTIONS, DISCLAIMERS, PRODUCT_SUGGESTIONS } from '../menu/suggestions.data';
import { kitchenDataOf } from '../stores/stores';
import { GLOBAL_MENU } from '../stores/stores.data';
import { storeOf, wantedTime } from './baskets';
import { isSoldAt } from './checks';

interface Asked {
  Params: { id: string };
  Querystring: { includedisabled?: string; productSlug?: string; basketId?: string };
}

export function menuRoutes(app: FastifyInstance, platform: Platform) {
  app.get<Asked>('/olo/restaurants/:id/menu', async ({ params, query }) => {
    const menu = menuOf(Number(params.id));
    if (!menu) throw Refusal.notFound('There is no such restaurant.');
    // Only the exact text "true" keeps the disabled products. Otherwise a filtered copy is sent,
    // so the menu object itself keeps all its products for later requests.
    return query.includedisabled === 'true' ? menu : { ...menu, categories: menu.categories.map(onSale) };
  });

  app.get<Asked>('/olo/products/:id/modifiers', async ({ params }) => {
    const optiongroups = optionGroupsOf(Number(params.id));
    if (!optiongroups) throw Refusal.notFound('There is no such product.');
    return { optiongroups };
  });

  app.get<Asked>('/olo/restaurants/:id/disclaimers', async ({ params }) => ({
    imagepath: PICTURES,
    disclaimers: kitchenDataOf(Number(params.id)).hasDisclaimers ? DISCLAIMERS : [],
  }));

  // A missing or unknown basket falls back to the global menu, so suggestions work before a basket
  // exists.
  const storeOfBasket = ({ basketId = '' }: Asked['Querystring']) =>
    platform.state.baskets.get(basketId)?.vendorid ?? GLOBAL_MENU;
  // Products that the store does not have are left out, so the result can be shorter than
  // `chainIds`.
  const productsAt = (storeId: number, chainIds: number[]) =>
    chainIds.map((id) => productById(productIdAt(storeId, id))).filter((product) => product !== undefined);

  app.get<Asked>('/passive-cross-sell', async ({ query }) => {
    const storeId = storeOfBasket(query);
    const itself = menuOf(storeId)!
      .categories.flatMap(({ products }) => products)
      .filter(({ slug }) => slug === query.productSlug);
    // The product with the requested slug comes first, and at most once. An unknown slug adds
    // nothing.
    return { suggestedProducts: [...itself.slice(0, 1), ...productsAt(storeId, PRODUCT_SUGGESTIONS)] };
  });

  app.get<Asked>('/disruptive-cross-sell', async ({ query }) => {
    const storeId = storeOfBasket(query);
    const basket = platform.state.baskets.get(query.basketId ?? '');
    const store = basket && storeOf(basket);
    // Without a basket there is no time to check, so every product counts as sold. Otherwise the
    // basket's wanted time matters, in the store's local time, and not the present moment.
    const isSold = ({ id }: Product) =>
      !store || isSoldAt(id, store, wallClock(wantedTime(basket, store), store.utcoffset));
    const suggestedProducts = BAG_SUGGESTIONS.flatMap(([id, dayPart], index) =>
      productsAt(storeId, [id]).map((product): Product & { dayPart: string } => {
        // The last entry of `BAG_SUGGESTIONS` is never available now, whatever the time. `index`
        // is the position in that list, so it stays right when the store lacks an earlier product.
        const now = index < BAG_SUGGESTIONS.length - 1 && isSold(product);
        return { ...product, dayPart, availability: { ...product.availability, now } };
      }),
    );
    return { suggestedProducts };
  });
}

const onSale = (category: Category): Category => ({
  ...category,
  products: category.products.filter(({ availability }) => !availability.isdisabled),
});
