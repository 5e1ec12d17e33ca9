/*
 * Builds a menu's category tree from nested records and answers questions about visibility, layout
 * and routes. The constructor completes a category's own fields first, then creates its
 * subcategories and products, which point back to it. One call therefore builds the entire
 * subtree, with the same menu passed down through the categories.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { AvailabilityRule } from './availability-rule.model';
import { BaseModel, copyOf, ModelData } from './base.model';
import { availabilityRecords, hasMetadata, imageFile, MenuImage, slugify } from './menu-metadata';
import type { Menu } from './menu.model';
import type { MetadataEntry } from './metadata.model';
import { Product } from './product.model';

const logger = new Logger('Category');

export class Category extends BaseModel {
  id: number = null!;
  menu_id: number = null!;
  name: string = null!;
  description: string | null = null;
  slug: string = null!;
  created_at: string | null = null;
  updated_at: string | null = null;
  restaurant_extref: string | null = null;
  svgLink: string | null = null;
  images: MenuImage[] = [];
  category_images: MenuImage[] = [];
  pivot: unknown[] = [];
  imagefilename: string | null = null;
  mobileimagefilename: string | null = null;
  products: Product[] = [];
  categories: Category[] = [];
  parent_category: Category | null = null;
  menu: Menu | null = null;
  metadata: MetadataEntry[] | null = null;
  metaAvailability?: AvailabilityRule[];

  constructor(data?: ModelData<Category> | null) {
    super();
    const record = copyOf<Category & { subCategories: Category[] }>(data);
    // Takes the nested records out, so that `initialize` copies only the category's own fields and
    // the raw children never land on the model.
    const { subCategories, categories, products, ...own } = record;
    // A missing or zero id gets a random one from 100000 to 189999; a random value of 0.5 gives
    // 145000. It changes with each construction, so don't store it as a lasting key.
    own.id ||= 10 ** 5 + Math.floor(Math.random() * 9 * 10 ** 4);
    // A name overrides any slug in the record. Without a name, the sent slug stays.
    if (own.name) own.slug = slugify(own.name);
    const rules = availabilityRecords(own, logger);
    if (rules) own.metaAvailability = rules.map((rule) => new AvailabilityRule({ ...rule, menu: own.menu }));
    const image = imageFile(own.images, CoreEnvironment.categoryImageId);
    // Mobile falls back to the general image. If neither is found, file names already in the
    // record are kept.
    const mobileImage = imageFile(own.images, CoreEnvironment.categoryMobileImageId) ?? image;
    if (image) own.imagefilename = image;
    if (mobileImage) own.mobileimagefilename = mobileImage;
    this.initialize(own);

    // Needs the finished fields of `this`, so it comes after `initialize`. Spread last below,
    // these values replace any `menu` or `parent_category` of the child record.
    const children = { menu: this.menu, parent_category: this };
    this.categories = (subCategories ?? categories ?? []).map((child) => new Category({ ...child, ...children }));
    this.products = (products ?? []).map(
      (product) => new Product({ ...product, category: this, category_slug: this.slug }),
    );
  }

  /** Whether order lists, reports, reorders and moved baskets omit the category. Menus use the key "hidden" instead. */
  hiddenCategory(): boolean {
    const utensils = CoreEnvironment.utensilCategorySlug;
    // Looks one level up only: a hidden grandparent doesn't hide this category. The check of
    // `utensils` keeps an empty setting from matching an empty slug.
    return (
      hasMetadata(this, 'display', 'hidden') ||
      hasMetadata(this.parent_category, 'display', 'hidden') ||
      (!!utensils && utensils === this.slug)
    );
  }

  showProductsLayout(): boolean {
    return hasMetadata(this, 'layout', 'show-products');
  }

  /** The parts of the route to this category; may be empty. */
  getCategoryUrl(forLocation: boolean, locationSlug?: string): string[] {
    if (!forLocation) return ['/order', this.slug];
    if (this.slug) return ['location', locationSlug ?? '', 'menu', this.slug];
    logger.warn('There is no address for this category', this);
    return [];
  }

  findExistingCategory(categories: Category[], name: string): Category | undefined {
    return categories.find((category) => category.name === name);
  }

  slugify(text: string): string {
    return slugify(text);
  }
}
