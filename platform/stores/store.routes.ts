/*
 * Answers HTTP requests for restaurants, singly or in lists, for their calendars and for a summary
 * by state and city. The handlers build the store records afresh from the clock's present time,
 * then filter, sort or group them, so nothing is kept here between requests. Routes that look up
 * one restaurant by key throw a refusal when nothing fits, while the lists and summaries just come
 * back empty.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { cents } from '../ground/money';
import type { Store } from '../ground/records';
import { milesBetween } from './places';
import { storeById, storesAt, windowOf, type Window } from './stores';

/**
 * Query values arrive as text or not at all; `storesNear` turns the numbers into numbers and fills
 * in the defaults.
 */
interface StoreQuery {
  lat?: string;
  long?: string;
  radius?: string;
  limit?: string;
  gorvel_exclude_extref?: string;
}

export function storeRoutes(app: FastifyInstance) {
  const all = (request: FastifyRequest) => storesAt(clock.now(), windowOf(request.query));
  // Searches hidden restaurants as well, so the menu-only one can be fetched by key although no
  // search lists it.
  const one = (request: FastifyRequest, fits: (store: Store, key: string) => boolean, message?: string) => {
    const { key } = request.params as { key: string };
    const store = all(request).find((candidate) => fits(candidate, key));
    if (!store) throw Refusal.notFound(message ?? 'There is no such restaurant.');
    return store;
  };
  const byId = (store: Store, key: string) => String(store.id) === key;

  // Fastify prefers a fixed path to a parameter, so "near" is not taken for a `:key`.
  app.get('/stores/near', async (request) => ({
    restaurants: storesNear(all(request), request.query as StoreQuery),
  }));
  app.get('/stores', async (request) => ({ restaurants: all(request) }));
  app.get('/stores/:key', async (request) => one(request, byId));
  // For the first restaurant, "101", "7101" and "main-street" all lead to the same record.
  app.get('/stores/by-id-ref-or-slug/:key', async (request) =>
    one(request, (store, key) => byId(store, key) || store.extref === key || store.slug === key),
  );
  app.get('/stores/byslug/:key', async (request) =>
    one(request, (store, key) => store.slug === key, 'no such restaurant'),
  );
  app.get('/stores/byref/:key', async (request) => ({
    restaurants: [one(request, (store, key) => store.extref === key)],
  }));
  app.get<{ Params: { id: string }; Querystring: Window }>(
    '/olo/restaurants/:id/calendars',
    async ({ params, query }) => {
      // An id that is no number becomes NaN, which equals no id and so ends in the refusal. The
      // query is the window itself here, with plain `from` and `to`.
      const store = storeById(Number(params.id), query);
      if (!store) throw Refusal.notFound('There is no such restaurant.');
      return store.calendars;
    },
  );

  app.get('/extras/restaurant/summary/state', async () => ({ data: summary() }));
  app.get<{ Params: { state: string } }>('/extras/restaurant/summary/state/cities/:state', async ({ params }) =>
    summary().filter(({ name }) => name === params.state),
  );
  app.get<{ Params: { state: string; city: string } }>(
    '/extras/restaurant/summary/:state/:city',
    async ({ params }) => {
      const restaurants = listed().filter(({ state, city }) => state === params.state && city === params.city);
      return {
        data: restaurants.length ? [{ name: params.city, restaurants: restaurants.map(({ id }) => ({ id })) }] : [],
      };
    },
  );
}

/**
 * Filters by radius in miles and sorts before it cuts, so the limit keeps the nearest restaurants.
 */
function storesNear(stores: Store[], query: StoreQuery) {
  const excluded = (query.gorvel_exclude_extref ?? '').split(',');
  const here = { latitude: Number(query.lat), longitude: Number(query.long) };
  return stores
    .filter((store) => !store.hideFromSearch && !excluded.includes(store.extref))
    .map((store) => ({ ...store, distance: cents(milesBetween(here, store)) }))
    .filter((store) => store.distance <= Number(query.radius ?? 50))
    .sort((one, other) => one.distance - other.distance)
    .slice(0, Number(query.limit ?? 25));
}

const listed = () => storesAt(clock.now()).filter((store) => !store.hideFromSearch);

/** States, their cities and how many restaurants each has. */
function summary() {
  // With the sample data OH counts 10, five each in Dayton and Columbus. Only the city is encoded
  // in the link: "Salt%20Lake%20City".
  return grouped(listed(), 'state').map(([name, stores]) => ({
    name,
    count: stores.length,
    cities: grouped(stores, 'city').map(([city, { length }]) => ({
      name: city,
      count: length,
      datauri: `/extras/restaurant/summary/${name}/${encodeURIComponent(city)}`,
    })),
  }));
}

/**
 * A Set keeps the order of first appearance, so groups follow the order of the rows.
 */
const grouped = (stores: Store[], key: 'state' | 'city'): [string, Store[]][] =>
  [...new Set(stores.map((store) => store[key]))].map((value) => [
    value,
    stores.filter((store) => store[key] === value),
  ]);
