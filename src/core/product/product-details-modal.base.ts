/*
 * Prepares what a details dialog shows for a menu product, option group or option. The inputs give
 * the item; computed signals pick its metadata and derive the nutrition rows, description,
 * allergen sentence and flavors from it, so a new input refreshes them when they are next read.
 * The picture goes its own way, because an option or group finds its picture through the product
 * form.
 */
import { Directive, computed, input } from '@angular/core';
import { metadataValue, pictureAddress } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';
import { Product } from '../models/product.model';
import { modalCloser } from '../shell/modal-closer';
import { Logger } from '../util/logger.service';
import { metadataJson } from './metadata-json';
import type { ProductMark } from './product-detail.base';
import { ProductForm } from './product-form';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';

/** A row of the nutrition table, with any other fields of the menu. */
export interface NutritionItem {
  name?: string;
  value?: string;
  [key: string]: unknown;
}

type Metadata = MetadataEntry[] | null | undefined;

const logger = new Logger('ProductDetailsModal');

/** Details of a product, group or option, such as its nutrition and allergens. */
@Directive()
export abstract class ProductDetailsModalBase {
  readonly control = input<ModifierFormGroup | OptionFormGroup | null>();
  /** Used in preference to `control`, except for the picture. */
  readonly categoryProduct = input<Product | null>();
  readonly imagePath = input('');
  readonly productForm = input<ProductForm | null>();

  readonly dismissModal = modalCloser();

  protected readonly metadata = computed<Metadata>(() => (this.categoryProduct() ?? this.control()?.value)?.metadata);
  protected readonly backgroundImage = computed(() => {
    const control = this.control();
    // A control without a form gives undefined; it doesn't fall back to the product's picture.
    return control ? this.productForm()?.getModifierImage(control) : this.getProductImage();
  });
  protected readonly nutrionalData = computed(() => this.getNutrional(this.metadata()));
  protected readonly itemDescription = computed(() => this.getDescriptionn(this.metadata()));
  protected readonly allergenList = computed(() => this.listAllergens(this.metadata()));

  protected readonly flavors = computed(
    () => listAt<ProductMark>(this.metadata(), 'flavor-preference-data')?.map(({ value }) => value) ?? [],
  );

  getNutrional(metadata: Metadata): NutritionItem[] {
    return listAt<NutritionItem>(metadata, 'nutritional-data') ?? [];
  }

  /** Returns "Contains Milk, Egg and Soy.", or only "Contains " for an empty list. */
  listAllergens(metadata: Metadata): string | null {
    const names = listAt<{ name: string }>(metadata, 'allergen-data')?.map(({ name }) => name);
    if (!names?.length) return names ? 'Contains ' : null;
    // `map` made a new array, so `pop` leaves the metadata alone. A lone name skips the join:
    // "Contains Milk."
    const last = names.pop();
    return `Contains ${names.length ? `${names.join(', ')} and ` : ''}${last}.`;
  }

  getDescriptionn(metadata: Metadata): string | null {
    // Without metadata, the product's own description isn't consulted either; an empty list does
    // get past this check.
    if (!metadata) return null;
    return metadataValue({ metadata }, 'description') || this.categoryProduct()?.description || null;
  }

  getProductImage(mobile = false): string {
    const { categorymobileimagefilename, categoryimagefilename } = this.categoryProduct() ?? {};
    // A product without a mobile picture falls back to its standard one.
    return pictureAddress(this.imagePath(), (mobile && categorymobileimagefilename) || categoryimagefilename);
  }
}

function listAt<T>(metadata: Metadata, key: string): T[] | null {
  const list = metadataJson(metadataValue({ metadata }, key), logger);
  // Anything but an array counts as no list. The cast checks no entry, so `T` is only the caller's
  // word for their shape.
  return Array.isArray(list) ? (list as T[]) : null;
}
