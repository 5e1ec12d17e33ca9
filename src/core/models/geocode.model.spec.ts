/*
 * Feeds the same address, as each of the three geocoders would send it, through the models and
 * expects equal coordinates and parts. Further tests cover an incomplete address and suggestions
 * with and without coordinates.
 */
import { GeocodeResult, PlacePrediction } from './geocode.model';

const component = (type: string, long_name: string, short_name = long_name) => ({
  types: [type],
  long_name,
  short_name,
});
/**
 * Has no locality, so the city must come from the neighborhood.
 */
const google = {
  formatted_address: '12 Elm St, Springfield, TN 37200, USA',
  geometry: { location: { lat: 36.5, lng: -86.9 } },
  address_components: [
    component('street_number', '12'),
    component('route', 'Elm St'),
    component('neighborhood', 'Springfield'),
    component('administrative_area_level_1', 'Tennessee', 'TN'),
    component('postal_code', '37200'),
  ],
};
/**
 * Its place_name must not show up in the result, because the text is built from the parts. The
 * state TN is cut out of US-TN.
 */
const mapbox = {
  type: 'Feature',
  place_name: 'long text',
  address: '12',
  text: 'Elm St',
  geometry: { coordinates: [-86.9, 36.5] },
  context: [
    { id: 'postcode.1', text: '37200' },
    { id: 'place.1', text: 'Springfield' },
    { id: 'region.1', text: 'Tennessee', short_code: 'US-TN' },
    { id: 'country.1', text: 'United States', short_code: 'us' },
  ],
};
/**
 * Without a country, the expected text ends with the postal code.
 */
const radar = {
  provider: 'radar',
  formattedAddress: 'long text',
  number: '12',
  street: 'Elm St',
  city: 'Springfield',
  state: 'TN',
  postalCode: '37200',
  geometry: { coordinates: [-86.9, 36.5] },
};

test.each([
  ['Google', google, '12 Elm St, Springfield, TN 37200, USA'],
  ['Mapbox', mapbox, '12 Elm St, Springfield, TN, 37200, US'],
  ['Radar', radar, '12 Elm St, Springfield, TN, 37200'],
])('a result of %s has its coordinates and address parts', (_name, record, address) => {
  const hit = new GeocodeResult(record);
  expect(hit).toMatchObject({ address, latitude: 36.5, longitude: -86.9 });
  expect(hit.parsedAddress).toMatchObject({ street: '12 Elm St', city: 'Springfield', state: 'TN', postal: '37200' });
  expect(hit.parsedAddress!.isComplete()).toBe(true);
  // Copying a result must not convert it again.
  expect(new GeocodeResult(hit)).toEqual(hit);
});

test('an incomplete Google address has no address parts', () => {
  // The first four components leave out the postal code. One missing part is enough to drop the
  // others, including the street.
  const hit = new GeocodeResult({ ...google, address_components: google.address_components.slice(0, 4) });
  expect(hit.parsedAddress!.street).toBeUndefined();
  expect(hit.parsedAddress!.isComplete()).toBe(false);
});

test('a suggestion has a place, or only a text', () => {
  const suggestion = new PlacePrediction(mapbox);
  expect(suggestion.address).toBe('12 Elm St, Springfield, TN, 37200, US');
  expect(suggestion.geocodeResponse!.latitude).toBe(36.5);
  // Without geometry there is no place, but place_id is kept for loading it.
  expect(new PlacePrediction({ description: 'Elm St', place_id: 'p' })).toMatchObject({
    address: 'Elm St',
    place_id: 'p',
  });
});
