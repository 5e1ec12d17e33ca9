import { BaseModel, ModelData } from './base.model';

/** A category to open when the menu opens. */
export class CategoryRedirect extends BaseModel {
  category_slug: string | null = null;

  constructor(data?: ModelData<CategoryRedirect> | null) {
    super();
    this.initialize(data);
  }
}

/** A product to open when the menu opens. */
export class ProductRedirect extends BaseModel {
  category_slug: string | null = null;
  product_slug: string | null = null;

  constructor(data?: ModelData<ProductRedirect> | null) {
    super();
    this.initialize(data);
  }
}
