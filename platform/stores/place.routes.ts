/*
 * Answers address searches in the formats of several geocoding services. Each route passes its
 * search text to findPlaces and converts the places it gets with the formatter of its service. No
 * ids are stored: a place's full name serves as its id, and a later request for details searches
 * for that name again.
 */
import type { FastifyInstance } from 'fastify';

import { findPlaces, type Place } from './places';

/** Requests to two geocoders, which return the same places in different formats. */
export function placeRoutes(app: FastifyInstance) {
  app.get<{ Params: { '*': string }; Querystring: { proximity?: string } }>(
    '/mapbox/geocoding/v5/mapbox.places/*',
    async ({ params, query }) => {
      // Here the longitude comes first, so the two values change places for pointOf. The
      // autocomplete route below receives the latitude first and passes them on as they are.
      const [longitude, latitude] = coordinates(query.proximity);
      return { features: findPlaces(params['*'].replace(/\.json$/, ''), pointOf(latitude, longitude)).map(feature) };
    },
  );
  app.get<{ Querystring: { input?: string; location?: string } }>(
    '/google/maps/api/place/autocomplete/json',
    async ({ query }) => {
      const places = findPlaces(query.input ?? '', pointOf(...coordinates(query.location)));
      return { predictions: places.map((place) => ({ place_id: fullName(place), description: fullName(place) })) };
    },
  );
  // The id is the full name from the autocomplete answer. The best match is the first one, and no
  // match gives null.
  app.get<{ Querystring: { placeid?: string } }>('/google/maps/api/place/details/json', async ({ query }) => ({
    result: findPlaces(query.placeid ?? '').map(hit)[0] ?? null,
  }));
  // An id wins over an address if both are sent.
  app.get<{ Querystring: { address?: string; place_id?: string } }>(
    '/google/maps/api/geocode/json',
    async ({ query }) => ({ results: findPlaces(query.place_id ?? query.address ?? '').map(hit) }),
  );
}

export function radarRoutes(app: FastifyInstance) {
  // Both paths give the same answer.
  for (const path of ['/v1/search/autocomplete', '/v1/geocode/forward']) {
    app.get<{ Querystring: { query?: string } }>(path, async ({ query }) => ({
      addresses: findPlaces(query.query ?? '').map(radarAddress),
    }));
  }
}

/**
 * "-84.19,39.76" gives two numbers. A missing text gives 0 and NaN, because an empty string
 * converts to 0.
 */
const coordinates = (text = ''): [number, number] => {
  const [first = NaN, second = NaN] = text.split(',').map(Number);
  return [first, second];
};
/**
 * The sum is NaN as soon as one part is, so an incomplete pair means no position.
 */
const pointOf = (latitude: number, longitude: number) =>
  Number.isNaN(latitude + longitude) ? undefined : { latitude, longitude };

/**
 * Leaves out an empty number or street, so that a city's full name doesn't begin with a space or
 * comma.
 */
const streetLine = ({ number, street }: Place) => [number, street].filter(Boolean).join(' ');
const fullName = (place: Place) =>
  [streetLine(place), place.city.name, `${place.city.stateName} ${place.zip}`, 'United States']
    .filter(Boolean)
    .join(', ');

/**
 * Cities and addresses share this format: without a street, the city's name becomes the text.
 */
function feature(place: Place) {
  const { number, street, city, zip, latitude, longitude } = place;
  return {
    type: 'Feature',
    place_name: fullName(place),
    ...(number && { address: number }),
    text: street || city.name,
    geometry: { coordinates: [longitude, latitude] },
    context: [
      { id: 'postcode.1', text: zip },
      // The context of a city doesn't contain the city itself.
      ...(street ? [{ id: 'place.1', text: city.name }] : []),
      { id: 'region.1', text: city.stateName, short_code: `US-${city.state}` },
      { id: 'country.1', text: 'United States', short_code: 'us' },
    ],
  };
}

function hit(place: Place) {
  // Parts without a short form repeat the long one. The filter below drops empty parts, such as
  // the street of a city.
  const part = (type: string, long_name: string, short_name = long_name) => ({ long_name, short_name, types: [type] });
  return {
    formatted_address: fullName(place),
    geometry: { location: { lat: place.latitude, lng: place.longitude } },
    address_components: [
      part('street_number', place.number),
      part('route', place.street),
      part('locality', place.city.name),
      part('administrative_area_level_1', place.city.stateName, place.city.state),
      part('postal_code', place.zip),
    ].filter(({ long_name }) => long_name),
  };
}

/**
 * Unlike the other two formats, this one keeps an empty number or street as a field.
 */
function radarAddress(place: Place) {
  return {
    formattedAddress: fullName(place),
    addressLabel: streetLine(place),
    placeLabel: place.city.name,
    number: place.number,
    street: place.street,
    city: place.city.name,
    state: place.city.state,
    postalCode: place.zip,
    geometry: { coordinates: [place.longitude, place.latitude] },
  };
}
