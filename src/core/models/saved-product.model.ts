import { BaseModel, ModelData, withModels } from './base.model';

/** A chosen option of a saved product, with the options nested in it. */
export class SavedProductChoice extends BaseModel {
  name?: string;
  chainchoiceid!: number;
  quantity?: number;
  choices: SavedProductChoice[] = [];

  constructor(data?: ModelData<SavedProductChoice> | null) {
    super();
    this.initialize(withModels(data, { choices: SavedProductChoice }));
  }
}

export class SavedProductItem extends BaseModel {
  name?: string;
  chainproductid!: number;
  recipient?: string;
  specialinstructions?: string;
  quantity = 1;
  choices: SavedProductChoice[] = [];
  availability?: { available?: boolean };

  constructor(data?: ModelData<SavedProductItem> | null) {
    super();
    this.initialize(withModels(data, { choices: SavedProductChoice }));
  }
}

/** A product that the member saved with chosen options. */
export class SavedProduct extends BaseModel {
  id!: number;
  /** The member's name for the product. */
  name!: string;
  datecreated?: string;
  product!: SavedProductItem;

  constructor(data?: ModelData<SavedProduct> | null) {
    super();
    this.initialize(withModels(data, { product: SavedProductItem }));
    this.product ??= new SavedProductItem();
  }
}
