/*
 * Holds a restaurant's menu as a list of top-level categories and answers look-ups for categories
 * and products. The constructor sends the categories that it keeps through `add`, which links them
 * to this menu and lists those whose name is neither missing nor taken. Look-ups scan `categories`
 * afresh on each call, so they see later changes, and those for a single item return the first
 * match or `undefined`.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { BaseModel, ModelData } from './base.model';
import { Category } from './category.model';
import { hasMetadata } from './menu-metadata';
import type { Product } from './product.model';
import { Restaurant } from './restaurant.model';

type ProductKey = Pick<Product, 'category_id' | 'chainproductid'>;

export class Menu extends BaseModel {
  id: number = null!;
  store_id: number = null!;
  /** Prefix of all image file names. */
  imagepath: string = null!;
  /** Top-level categories. Those of single-use items occur twice. */
  categories: Category[] = [];
  singleusecategories?: Category[];
  restaurant?: Restaurant;

  constructor(data?: ModelData<Menu> | null) {
    super();
    const { categories, singleusecategories, restaurant, ...rest } = (data ?? {}) as Partial<Menu>;
    this.initialize(rest);
    // Must be set before the categories are built, because a product's constructor reads
    // `category.menu.restaurant` to set up its availability rules.
    if (restaurant) this.restaurant = restaurant instanceof Restaurant ? restaurant : new Restaurant(restaurant);
    const hidden = CoreEnvironment.filterCategory;
    for (const category of categories ?? []) {
      if (!hidden || !hasMetadata(category, 'display', hidden)) this.add(category);
    }
    if (singleusecategories) {
      this.singleusecategories = singleusecategories.map((category) => this.add(markSingleUse(category)));
      // `add` has already listed those with a new name, so this lists them a second time, while
      // one whose name was taken gets its entry here. Look-ups that return lists can therefore
      // contain a single-use item twice.
      this.categories.push(...this.singleusecategories);
    }
  }

  /** Searches only top-level categories, like all look-ups in this class. */
  getProductById(id: number): Product | undefined {
    return this.products().find((product) => product.id === id);
  }

  getCategoryById(id: number): Category | undefined {
    return this.categories.find((category) => category.id === id);
  }

  getCategoryByMeta(key: string, value: string): Category[] {
    return this.categories.filter((category) => hasMetadata(category, key, value));
  }

  getProductsInMetaCategory(key: string, value: string): Product[] {
    return this.getCategoryByMeta(key, value).flatMap((category) => category.products);
  }

  getCategoryByProduct(product: ProductKey): Category | undefined {
    // One pass tests both conditions, so the list order decides: for `category_id` 7 and
    // `chainproductid` 1501, a category 5 that contains 1501 wins if it comes before category 7.
    // The second condition also finds a product of another restaurant, where the ids differ.
    return this.categories.find(
      (category) =>
        category.id === product.category_id ||
        category.products.some((other) => other.chainproductid === product.chainproductid),
    );
  }

  getCategoryByProductId(id: number): Category | undefined {
    const product = this.getProductById(id);
    return product && this.getCategoryByProduct(product);
  }

  getProductsByCategorySlug(slug: string): Product[] | undefined {
    return this.categories.find((category) => category.slug === slug)?.products;
  }

  donationProducts(): Product[] {
    return this.getProductsInMetaCategory('type', 'donations');
  }

  private products(): Product[] {
    return this.categories.flatMap((category) => category.products);
  }

  /** Returns the category, after adding it if its name is new. */
  private add(data: ModelData<Category>): Category {
    const category = new Category({ ...data, menu: this });
    const isNew = category.name && !category.findExistingCategory(this.categories, category.name);
    if (isNew) this.categories.push(category);
    return category;
  }
}

/** Marks a category of items such as napkins as hidden and single-use. */
function markSingleUse(category: Category): ModelData<Category> {
  // Without this check, marking an already marked category, as in a copy of a menu, would append
  // the same two entries again.
  if (hasMetadata(category, 'category-type', 'single-use')) return category;
  const marks = [
    { key: 'display', value: 'hidden' },
    { key: 'category-type', value: 'single-use' },
  ];
  return { ...category, metadata: [...(category.metadata ?? []), ...marks] };
}
