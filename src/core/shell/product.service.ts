import { Injectable } from '@angular/core';
import { texts } from '../i18n/texts';
import type { BasketProduct } from '../models/basket-product.model';
import type { Basket } from '../models/basket.model';
import type { Category } from '../models/category.model';
import { findOptionByProperty, findProductByProperty } from '../models/menu-lookups';
import { hasMetadata } from '../models/menu-metadata';
import type { Menu } from '../models/menu.model';
import type { MetadataEntry } from '../models/metadata.model';
import type { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';

/** An option in the option form: its fields, whether it is selected, and its nested groups. */
export interface OptionValue {
  basecalories?: number;
  maxcalories?: number;
  selected?: boolean;
  modifiers?: { metadata?: MetadataEntry[] | null; options?: OptionValue[] }[];
}

/** A line as it is sent to the basket. */
export interface OrderedLine {
  productid: number;
  quantity: number;
  choices?: object[] | null;
}

type WithEntries = { metadata?: MetadataEntry[] | null } | null | undefined;

/** Searches menus and option groups, depth first, and creates texts for product pages. */
@Injectable({ providedIn: 'root' })
export class ProductService {
  private readonly text = texts('Common.Labels');

  static readonly findProductByProperty = findProductByProperty;
  static readonly findOptionByProperty = findOptionByProperty;

  findCategoryById(property: keyof Category, value: unknown, menu?: Menu | null): Category | undefined {
    return everyCategory(menu).find((category) => category[property] === value);
  }

  /** Returns the category of the product whose `property` has this value. */
  findProductCategoryById(property: keyof Product, value: unknown, menu?: Menu | null): Category | undefined {
    return everyCategory(menu).find(({ products }) => products.some((product) => product[property] === value));
  }

  findProductByMetadata(key: string, value: string, menu?: Menu | null): Product[] {
    const products = everyCategory(menu).flatMap(({ products }) => products);
    return products.filter((product) => hasMetadata(product, key, value));
  }

  findMetadataByKey(item: WithEntries, key: string, exact = false): MetadataEntry[] {
    const entries = Array.isArray(item?.metadata) ? item.metadata : [];
    return entries.filter((entry) => (exact ? entry.key === key : entry.key?.includes(key)));
  }

  /** Returns the badges of an item; `undefined` for an entry without a badge text. */
  findNutritionalIcons(item: WithEntries): (string | undefined)[] {
    const badges = CoreEnvironment.nutritionalIconMapping ?? {};
    return this.findMetadataByKey(item, 'nutritional-icon-').map(({ value }) => badges[value ?? '']);
  }

  /**
   * Returns the calories that an option adds or removes: "adds 120 Cal.", or "+120 cal." if `short`. Without
   * `withChildren`, returns `undefined` if there are none.
   */
  getSubLabel(entry: { value: OptionValue }, withChildren = false, short = false): string | undefined {
    const { basecalories = 0, maxcalories = 0 } = entry.value;
    if (withChildren) return this.calorieLabel(this.getChildCalories(entry), '', short);
    if (maxcalories) return this.calorieLabel(basecalories, ` - ${maxcalories}`, short);
    return basecalories ? this.calorieLabel(basecalories, '', short, short ? 'cal.' : 'Cal.') : undefined;
  }

  /** Calories of the option and all options selected below it, except those in a separate modal. */
  getChildCalories({ value }: { value: OptionValue }): number {
    const groups = (value.modifiers ?? []).filter(
      ({ metadata }) => !metadata?.some((entry) => entry.value === 'render-children-modal'),
    );
    const chosen = groups.flatMap(({ options }) => options ?? []).filter((option) => option.selected);
    return chosen.reduce((sum, option) => sum + this.getChildCalories({ value: option }), value.basecalories || 0);
  }

  /**
   * Returns the line of the basket that was created from `line`: the last one with the same product and quantity whose
   * choices begin with those of `line`.
   */
  findProduct(line: OrderedLine, lines: BasketProduct[]): BasketProduct | undefined {
    const choices = line.choices ?? [];
    const matches = lines.filter(
      (other) =>
        other.productId === line.productid &&
        other.quantity === line.quantity &&
        choices.every((choice, index) => holds(other.choices?.[index], choice)),
    );
    return matches.at(-1);
  }

  findProductInstancesInBasket(product: Pick<Product, 'id'>, basket: Basket): BasketProduct[] {
    return basket.products.filter((line) => line.productId === product.id);
  }

  private calorieLabel(calories: number, upTo: string, short: boolean, unit = 'cal.'): string {
    if (short) return `${calories > 0 ? '+' : ''}${calories}${upTo} ${unit}`;
    const word = this.text(calories > 0 || upTo ? 'adds' : 'removes');
    return `${word} ${Math.abs(calories)}${upTo} ${unit}`;
  }

  // For other brands.

  getFeatured(menu?: Menu | null): Product[] {
    return this.findProductByMetadata('display', 'featured', menu);
  }

  getSpecials(menu?: Menu | null): Product[] {
    return this.findProductByMetadata('is-specials', 'true', menu);
  }

  findProductInBasket(product: Pick<Product, 'id'>, basket: Basket): BasketProduct | undefined {
    return this.findProductInstancesInBasket(product, basket)[0];
  }
}

/** Returns all categories, each before its sub-categories. */
function everyCategory(menu?: Menu | null): Category[] {
  const walk = (category: Category): Category[] => [category, ...category.categories.flatMap(walk)];
  return (menu?.categories ?? []).flatMap(walk);
}

/** Whether `found` has all fields of `wanted` with equal values. Lists may be in another order. */
function holds(found: unknown, wanted: unknown): boolean {
  if (Array.isArray(wanted)) {
    return (
      Array.isArray(found) &&
      found.length === wanted.length &&
      wanted.every((entry) => found.some((other) => holds(other, entry)))
    );
  }
  if (!wanted || typeof wanted !== 'object') return found === wanted;
  return (
    !!found && Object.entries(wanted).every(([key, value]) => holds((found as Record<string, unknown>)[key], value))
  );
}
