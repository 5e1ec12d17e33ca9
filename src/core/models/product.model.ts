import { CoreEnvironment } from '../settings/core-environment';
import { nowAt } from '../util/date';
import { Logger } from '../util/logger.service';
import { AvailabilityRule } from './availability-rule.model';
import { BaseModel, ModelData, withModels } from './base.model';
import { HandoffMode } from './basket-mode';
import { Basket } from './basket.model';
import type { Category } from './category.model';
import { findProductByProperty } from './menu-lookups';
import {
  availabilityRecords,
  hasMetadata,
  imageFile,
  MenuImage,
  metadataValue,
  pictureAddress,
  slugify,
} from './menu-metadata';
import type { Menu } from './menu.model';
import { ExclusiveInfo, MetadataEntry, ProductAddRule } from './metadata.model';
import type { OptionGroup } from './option-group.model';
import type { Restaurant } from './restaurant.model';

const logger = new Logger('Product');

export interface ProductAvailability {
  always?: boolean;
  /** Whether the product may be featured or suggested. */
  now?: boolean;
  /** Whether the product or option is sold out. */
  isdisabled?: boolean;
}

/** A combo to offer in place of the product. */
export interface ProductUpsell {
  cta: string;
  product: Pick<Product, 'slug' | 'name' | 'cost' | 'imagefilename' | 'categorymobileimagefilename'> & {
    category: { slug: string };
  };
}

export class Product extends BaseModel {
  /** Differs by restaurant. `chainproductid` is the same everywhere. */
  id: number = null!;
  category_id: number = null!;
  chainproductid: number = null!;
  name: string = null!;
  slug: string = null!;
  category_slug: string | null = null;
  category?: Category;
  description: string | null = null;
  cost: number = null!;
  basecalories = 0;
  maxcalories = 0;
  nocaloriesprovided = false;
  minimumquantity: number = null!;
  maximumquantity: number = null!;
  /** Limit for the whole basket; 0 means no limit. */
  maximumbasketquantity = 0;
  displayid: number | null = null;
  starthour: string | null = null;
  endhour: string | null = null;
  store_id: number | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;
  restaurant_extref: string | null = null;
  images: MenuImage[] = [];
  imagefilename: string | null = null;
  mobileimagefilename: string | null = null;
  categoryimagefilename: string | null = null;
  categorymobileimagefilename: string | null = null;
  metadata: MetadataEntry[] | null = [];
  /** Products that are added together with this one. */
  productAddRules?: ProductAddRule[];
  /** The product's own availability rules, or else those of its category. */
  metaAvailability?: AvailabilityRule[];
  isExclusive = false;
  exclusiveInfo?: ExclusiveInfo;
  menuitemlabels: unknown[] = [];
  availability?: ProductAvailability;
  unavailablehandoffmodes?: HandoffMode[];
  gorvel?: { upsell?: ProductUpsell[] };
  /** For other brands: the loaded option groups. */
  modifiers?: OptionGroup[];

  constructor(data?: ModelData<Product> | null) {
    super();
    if (!data) return;
    const record = withModels(data, { metadata: MetadataEntry }) as Partial<Product>;
    convertNumbers(record);
    if (record.name) record.slug = slugify(record.name);
    applyMetadata(record);
    applyImages(record);
    this.initialize(record);
  }

  getMaximumQuantity(): number {
    return this.maximumbasketquantity || this.maximumquantity;
  }

  /** The parts of the route to this product; may be empty. */
  getProductUrl(forMenu = false, menu?: Menu | null): string[] {
    if (!forMenu) return ['/order', this.slug];
    const category = this.category_slug || menu?.getCategoryByProduct(this)?.slug;
    if (category) return ['/menu', category, this.slug];
    logger.warn('There is no address for this product', this);
    return [];
  }

  getProductImage(menu: Menu): string {
    const file = imageFile(this.images, 'mobile-webapp-menu') ?? menu.getCategoryByProduct(this)?.images?.[0]?.filename;
    return pictureAddress(menu.imagepath, file);
  }

  /**
   * Whether the availability rules allow the basket's wanted time, or the current time if there is no basket yet. If
   * `restaurant` isn't the basket's, the basket must also have the product, and `restaurant` must sell it.
   */
  isAvailable(basket?: Basket | null, restaurant?: Restaurant | null): boolean {
    if (basket && restaurant && restaurant.id !== basket.vendorid) return this.isAvailableAt(restaurant, basket);
    if (!this.metaAvailability?.length) return true;
    const { extref, utcoffset } = this.category?.menu?.restaurant ?? {};
    const time = basket?.getTimeWanted() ?? nowAt(utcoffset);
    return this.metaAvailability.some((rule) => rule.allows(time, extref));
  }

  openProductInModal(): boolean {
    return [this, this.category].some((item) => hasMetadata(item, 'product-display', 'modal'));
  }

  /** Whether the product can be added without choices. Its own metadata overrides the category's. */
  canAutoApply(): boolean {
    return (metadataValue(this, 'auto-add') ?? metadataValue(this.category, 'auto-add')) === 'true';
  }

  slugify(text: string): string {
    return slugify(text);
  }

  private isAvailableAt(restaurant: Restaurant, basket: Basket): boolean {
    const key = this.chainproductid;
    if (!basket.products.some((line) => line.categoryProduct?.chainproductid === key)) return false;
    const product = findProductByProperty('chainproductid', key, restaurant.menu);
    if (!product || product.availability?.isdisabled) return false;
    return product.isAvailable(new Basket({ ...basket, restaurant }));
  }
}

function convertNumbers(record: ModelData<Product>): void {
  // `basecalories` is `null` only in the platform's data. In a copy it is 0, so keep `nocaloriesprovided`.
  record.nocaloriesprovided = record.basecalories === null || !!record.nocaloriesprovided;
  record.basecalories = Number(record.basecalories) || 0;
  record.maxcalories = Number(record.maxcalories) || 0;
  record.maximumquantity = Number(record.maximumquantity) || 100;
  record.minimumquantity = Number(record.minimumquantity) || 1;
  record.maximumbasketquantity = parseInt(String(record.maximumbasketquantity), 10) || 0;
}

function applyMetadata(record: Partial<Product>): void {
  const addRules = metadataValue(record, 'product-add');
  if (addRules) record.productAddRules = readAddRules(addRules);
  const restaurant = record.category?.menu?.restaurant;
  const rules = availabilityRecords(record, logger);
  if (rules) record.metaAvailability = rules.map((rule) => new AvailabilityRule({ ...rule, restaurant }));
  else if (record.category?.metaAvailability) record.metaAvailability = record.category.metaAvailability;
  if (!hasMetadata(record, 'product-type', 'exclusive')) return;
  record.isExclusive = true;
  record.exclusiveInfo = new ExclusiveInfo({
    description: metadataValue(record, 'exclusive-description'),
    timeInfo: metadataValue(record, 'exclusive-order-time-info'),
  });
}

function readAddRules(text: string): ProductAddRule[] | undefined {
  try {
    return (JSON.parse(text) as object[]).map((rule) => new ProductAddRule({ ...rule }));
  } catch (error) {
    logger.error('The products that come along could not be read', error);
    return undefined;
  }
}

function applyImages(record: Partial<Product>): void {
  const groups = {
    imagefilename: CoreEnvironment.productImageId,
    mobileimagefilename: CoreEnvironment.productMobileImageId,
    categoryimagefilename: CoreEnvironment.productCategoryImageId,
    categorymobileimagefilename: CoreEnvironment.productMobileCategoryImageId,
  };
  for (const [field, group] of Object.entries(groups)) {
    const file = imageFile(record.images, group);
    if (file) record[field as keyof typeof groups] = file;
  }
}
