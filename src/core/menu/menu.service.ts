import { DOCUMENT, Injectable, Type, inject } from '@angular/core';
import { Category } from '../models/category.model';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Modals } from '../shell/modals';
import { ModalOptions } from '../shell/responsive-modal-options.model';
import { SchemaRecord, categorySchema, menuSchema, openingHours, productSchema } from './menu-schema';

const SCHEMA_ID = 'menu_schema';
const CATEGORIES = 4;
const PRODUCTS_EACH = 3;

/** The product dialog, random products, and the menu's schema for search engines. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  private readonly modals = new Modals();
  private readonly document = inject(DOCUMENT);

  readonly getDefaultSchemaLocationHours = openingHours;
  readonly getDefaultMenuSeoSchemaCategory = categorySchema;
  readonly getDefaultMenuSeoSchemaProduct = productSchema;

  /** Shows a product in a dialog. Does nothing without a `component`. */
  async openProductModal(
    selectedLocation: Restaurant,
    selectedMenu: Menu,
    categoryProduct: Product,
    component?: Type<unknown> | null,
    options?: ModalOptions,
  ): Promise<void> {
    if (!component) return;
    const { category: selectedCategory, name } = categoryProduct;
    await this.modals.ask(async () => component, {
      label: name,
      props: { modalView: true, selectedLocation, categoryProduct, selectedMenu, selectedCategory },
      cssClass: 'time-modal',
      overrides: options,
    });
  }

  /** Returns random products from `category`, or from several categories. */
  getRandomizedProducts(menu: Menu, category?: Category | null): Product[] {
    const categories = category ? [category] : sample(menu.categories, CATEGORIES);
    return categories.flatMap((entry) => sampleOf(entry));
  }

  getDefaultMenuSeoSchema(restaurant: Restaurant, menu: Menu): SchemaRecord | null {
    return menuSchema(restaurant, menu, this.document.location.href);
  }

  /** Adds the schema only once per page load. */
  loadMenuSchemaToDOM(schema: SchemaRecord | null): void {
    if (!CoreEnvironment.menuSchema || !schema || this.document.getElementById(SCHEMA_ID)) return;
    const script = this.document.createElement('script');
    script.id = SCHEMA_ID;
    script.type = 'application/ld+json';
    script.textContent = JSON.stringify(schema);
    this.document.head.append(script);
  }
}

function sampleOf({ categories, products }: Category): Product[] {
  return categories.length ? categories.flatMap(sampleOf) : sample(products, PRODUCTS_EACH);
}

function sample<T>(list: readonly T[], count: number): T[] {
  const rest = [...list];
  const drawn: T[] = [];
  while (rest.length && drawn.length < count) drawn.push(...rest.splice(Math.floor(Math.random() * rest.length), 1));
  return drawn;
}
