import { BaseModel, ModelData } from './base.model';

/** A category to open once the menu has loaded. */
export class CategoryRedirect extends BaseModel {
  category_slug: string | null = null;

  constructor(data?: ModelData<CategoryRedirect> | null) {
    super();
    this.initialize(data);
  }
}

/** A product to open once the menu has loaded. */
export class ProductRedirect extends BaseModel {
  category_slug: string | null = null;
  product_slug: string | null = null;

  constructor(data?: ModelData<ProductRedirect> | null) {
    super();
    this.initialize(data);
  }
}
