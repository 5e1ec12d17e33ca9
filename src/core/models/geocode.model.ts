/*
 * Converts the records of Google, Mapbox and Radar into one form with a text, coordinates and
 * address parts. The sender is recognised by the fields that are present. A suggestion with
 * coordinates is first made into a GeocodeResult, which in turn builds the ParsedAddress.
 * Converted values are spread over the raw record, so they win where both use the same name. An
 * instance of the same class skips the conversion, which expects raw fields.
 */
import { BaseModel, ModelData } from './base.model';

/** A part of a Google address. */
class AddressComponent extends BaseModel {
  long_name!: string;
  short_name!: string;
  types!: string[];

  constructor(data?: ModelData<AddressComponent> | null) {
    super();
    this.initialize(data);
  }
}

/** A result or suggestion of any of the three geocoders. Its fields show which one sent it. */
interface HitRecord {
  /**
   * Mapbox puts the house number here, such as 12, whereas in the models it is the whole text to
   * show.
   */
  address?: string;
  latitude?: number;
  longitude?: number;
  parsedAddress?: ParsedAddress;
  provider?: string;
  // Google
  formatted_address?: string;
  address_components?: AddressComponent[];
  /**
   * Google names its two values; the others send a pair with the longitude first.
   */
  geometry?: { location?: { lat: number; lng: number }; coordinates?: [longitude: number, latitude: number] };
  description?: string;
  // Mapbox
  type?: string;
  text?: string;
  place_name?: string;
  context?: { id: string; text?: string; short_code?: string }[];
  // Radar
  formattedAddress?: string;
  addressLabel?: string;
  placeLabel?: string;
  number?: string;
  street?: string;
  postalCode?: string;
}

type PostalParts = Partial<Pick<ParsedAddress, 'number' | 'street' | 'city' | 'state' | 'postal' | 'country'>> & {
  subpremise?: string | null;
};

/** The parts of a geocoder's address. */
export class ParsedAddress extends BaseModel {
  number?: string | null;
  street?: string | null;
  city?: string | null;
  /** Short code, such as "OH". */
  state?: string | null;
  postal?: string | null;
  country?: string | null;
  subpremise?: string | null;

  constructor(data?: ModelData<ParsedAddress & HitRecord> | null) {
    super();
    // The order of the spread matters: Radar's street "Elm St" must be replaced by "12 Elm St". A
    // ParsedAddress already has the joined street and is passed on unchanged.
    this.initialize(data instanceof ParsedAddress ? data : { ...data, ...postalParts((data ?? {}) as HitRecord) });
  }

  isComplete(): boolean {
    // An empty string counts as missing. The country and subpremise aren't required.
    return !!(this.number && this.street && this.city && this.state && this.postal);
  }

  /** The address in one line. */
  format(): string {
    // The street already includes the number, so the number is used only if there is no street.
    // Empty parts leave no stray commas.
    return [this.street || this.number, this.city, this.state, this.postal, this.country].filter(Boolean).join(', ');
  }
}

function postalParts(hit: HitRecord): PostalParts {
  // A record that matches none of the three yields no parts, and the fields it came with are kept.
  if (Array.isArray(hit.address_components)) return fromGoogle(hit.address_components);
  if (hit.type === 'Feature') return fromMapbox(hit);
  return hit.provider === 'radar' ? fromRadar(hit) : {};
}

/** Returns the parts of a complete address, otherwise none. */
function fromGoogle(components: AddressComponent[]): PostalParts {
  // If several components have the type, the last one is taken.
  const find = (type: string) => components.filter(({ types }) => types.includes(type)).at(-1);
  const number = find('street_number')?.long_name;
  const road = find('route')?.long_name;
  // Some addresses have no locality; the neighborhood then serves as the city.
  const city = (find('locality') ?? find('neighborhood'))?.long_name;
  const state = find('administrative_area_level_1')?.short_name;
  const postal = find('postal_code')?.long_name;
  // A partial address yields nothing at all, so a street never appears without its city or postal
  // code.
  if (!number || !road || !city || !state || !postal) return {};
  return {
    number,
    street: `${number} ${road}`,
    city,
    state,
    postal,
    subpremise: find('subpremise')?.long_name ?? null,
  };
}

function fromMapbox(feature: HitRecord): PostalParts {
  // Ids look like place.1. The kind is passed with its dot and matched anywhere in the id.
  const find = (kind: string) => feature.context?.find(({ id }) => id.includes(kind));
  // Missing parts become null. The short code US-TN is split at the hyphen to give TN; a code
  // without a hyphen gives null. If only the street or only the number is known, the street is the
  // text alone or null.
  return {
    number: feature.address ?? null,
    street: (feature.address && feature.text ? `${feature.address} ${feature.text}` : feature.text) ?? null,
    city: find('place.')?.text ?? null,
    state: find('region.')?.short_code?.split('-')[1] ?? null,
    postal: find('postcode.')?.text ?? null,
    country: find('country.')?.short_code?.toUpperCase() ?? null,
  };
}

function fromRadar(address: HitRecord & { city?: string; state?: string }): PostalParts {
  const { number = '', street = '', city = '', state = '', postalCode: postal = '' } = address;
  // With number 12 and street Elm St, the street becomes "12 Elm St". Without a number it stays as
  // sent.
  return { number, street: number && street ? `${number} ${street}` : street, city, state, postal };
}

/** A result of any geocoder. */
export class GeocodeResult extends BaseModel {
  /** The text to show. */
  address!: string;
  latitude!: number;
  longitude!: number;
  parsedAddress?: ParsedAddress;
  provider?: string;
  address_components?: AddressComponent[];
  place_id?: string;

  constructor(data?: ModelData<GeocodeResult & HitRecord> | null) {
    super();
    this.initialize(data instanceof GeocodeResult ? data : { ...data, ...hitParts((data ?? {}) as HitRecord) });
  }
}

function hitParts(hit: HitRecord): Partial<GeocodeResult> {
  // The first non-empty text wins. Mapbox has none of these fields; its text is set further down.
  const address = hit.formattedAddress || hit.formatted_address || hit.addressLabel || hit.placeLabel;
  const parts: Partial<GeocodeResult> = { address };
  const { location, coordinates } = hit.geometry ?? {};
  if (location) [parts.latitude, parts.longitude] = [location.lat, location.lng];
  // The pair is [-86.9, 36.5], longitude first, so the targets are in the opposite order to the
  // line above.
  if (coordinates) [parts.longitude, parts.latitude] = coordinates;
  // Google's own formatted text is kept here, even if its parts turn out to be incomplete.
  if (Array.isArray(hit.address_components)) {
    parts.address_components = hit.address_components.map((component) => new AddressComponent(component));
    parts.parsedAddress = new ParsedAddress(hit);
  } else if (hit.place_name || hit.formattedAddress) {
    // For Mapbox and Radar the text is rebuilt from the parts, such as "12 Elm St, Springfield,
    // TN, 37200, US" instead of the long place name.
    parts.parsedAddress = new ParsedAddress(hit);
    parts.address = parts.parsedAddress.format();
  }
  return parts;
}

/** A suggestion for the typed text. */
export class PlacePrediction extends BaseModel {
  /** The text to show. */
  address!: string;
  /** Set if the suggestion has coordinates. Otherwise load them with `place_id`. */
  geocodeResponse?: GeocodeResult;
  place_id?: string;
  provider?: string;
  latitude?: number;
  longitude?: number;
  parsedAddress?: ParsedAddress;

  constructor(data?: ModelData<PlacePrediction & HitRecord> | null) {
    super();
    this.initialize(data instanceof PlacePrediction ? data : { ...data, ...suggestion((data ?? {}) as HitRecord) });
  }
}

function suggestion(hit: HitRecord): Partial<PlacePrediction> {
  // Without geometry there is only a text. Other fields, such as place_id, still arrive through
  // the raw record.
  if (!hit.geometry) return { address: hit.formattedAddress || hit.description };
  const geocodeResponse = new GeocodeResult(hit);
  // The main values are repeated on the suggestion, so callers can read them without opening the
  // nested result.
  const { address, latitude, longitude, parsedAddress } = geocodeResponse;
  return { address, latitude, longitude, parsedAddress, geocodeResponse };
}
