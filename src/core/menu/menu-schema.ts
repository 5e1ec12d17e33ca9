/*
 * Turns a restaurant and its menu into nested plain records for structured data. `menuSchema`
 * builds the outer record and descends through categories and their sub-categories to the
 * products, passing the menu along because image paths depend on it. Nothing is written to the
 * page here; the caller gets the finished record.
 */
import { Category } from '../models/category.model';
import { MenuImage } from '../models/menu-metadata';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { WEEKDAYS, atOffset } from '../util/date';

/** A record of the schema.org vocabulary. */
export type SchemaRecord = Record<string, unknown>;

interface Pictured {
  images?: MenuImage[] | null;
  imagefilename?: string | null;
}

/**
 * The first image with a URL wins, even if there is a file name. A file name only works with the
 * path of its menu: "/pictures/" and "a.png" give "/pictures/a.png".
 */
const imageOf = ({ images, imagefilename }: Pictured, { imagepath }: Menu) =>
  images?.find(({ url }) => url)?.url ?? (imagefilename ? `${imagepath}${imagefilename}` : '');

/** A restaurant with its whole menu, for search engines; `null` unless the settings enable it. */
export function menuSchema(restaurant: Restaurant, menu: Menu, url: string): SchemaRecord | null {
  const { menuSchema: wanted, vendorName } = CoreEnvironment;
  if (!wanted) return null;
  const { type, priceRange, servesCuisine } = wanted;
  return {
    '@context': 'https://schema.org',
    '@type': type ?? 'Restaurant',
    address: {
      '@type': 'PostalAddress',
      addressLocality: restaurant.city,
      addressRegion: restaurant.state,
      postalCode: restaurant.zip,
      streetAddress: restaurant.streetaddress,
    },
    name: vendorName,
    openingHours: openingHours(restaurant),
    telephone: restaurant.telephone,
    url,
    hasMenu: { '@type': 'Menu', hasMenuSection: menu.categories.map((category) => categorySchema(category, menu)) },
    ...(priceRange && { priceRange }),
    ...(servesCuisine && { servesCuisine }),
  };
}

/**
 * Calls itself for sub-categories, to any depth. Empty lists leave no key behind, since spreading
 * the resulting 0 adds nothing.
 */
export function categorySchema(category: Category, menu: Menu): SchemaRecord {
  const { name, description, products, categories } = category;
  return {
    '@type': 'MenuSection',
    name,
    description,
    image: imageOf(category, menu),
    ...(products.length && { hasMenuItem: products.map((product) => productSchema(product, menu)) }),
    ...(categories.length && { hasMenuSection: categories.map((child) => categorySchema(child, menu)) }),
  };
}

export function productSchema(product: Product, menu: Menu): SchemaRecord {
  return {
    '@type': 'MenuItem',
    name: product.name,
    description: product.description,
    image: imageOf(product, menu),
    nutrition: { '@type': 'NutritionInformation', calories: product.basecalories || '' },
  };
}

/** Groups days by hours, such as "Mo,Tu 06:00-22:00". Days that are open for 24 hours come first, without hours. */
export function openingHours(restaurant: Restaurant): string[] {
  const ranges = restaurant.getHours('business')?.ranges ?? [];
  // A map keeps the order of insertion. The empty key is entered first so that days open for 24
  // hours lead the list, wherever they are in the week.
  const days = new Map([['', [] as string[]]]);
  for (const day of WEEKDAYS) {
    const range = ranges.find(({ weekday }) => weekday === day.slice(0, 3));
    // A day without a range, or with only one end of it, is left out and so appears as closed.
    if (!range?.start || !range.end) continue;
    const [start, end] = [range.start, range.end].map((time) => atOffset(time, restaurant.utcoffset).format('HH:mm'));
    // Equal times, such as 00:00 and 00:00, mean open all day.
    const hours = start === end ? '' : ` ${start}-${end}`;
    days.set(hours, [...(days.get(hours) ?? []), day.slice(0, 2)]);
  }
  // Removes the prepared first group if no day is open for 24 hours.
  return [...days].filter(([, names]) => names.length).map(([hours, names]) => names.join(',') + hours);
}
