import { BaseModel, ModelData, withModels } from './base.model';

/** A setting for the display or the rules of a part of the menu. */
export class MetadataEntry extends BaseModel {
  key: string | null = null;
  value: string | null = null;

  constructor(data?: ModelData<MetadataEntry> | null) {
    super();
    this.initialize(data);
  }
}

export class ExclusiveInfo extends BaseModel {
  description?: string;
  timeInfo?: string;

  constructor(data?: ModelData<ExclusiveInfo> | null) {
    super();
    this.initialize(data);
  }
}

/** A product that is added together with another one. */
export class ProductAddRule extends BaseModel {
  chainproductid: number = null!;
  productid: number | null = null;
  quantity: number = null!;
  choices: ProductAddRuleChoice[] = [];

  constructor(data: ModelData<ProductAddRule>) {
    super();
    this.initialize(withModels(data, { choices: ProductAddRuleChoice }));
  }
}

export class ProductAddRuleChoice extends BaseModel {
  choiceid: number | null = null;
  chainchoiceid: number = null!;
  quantity: number = null!;

  constructor(data?: ModelData<ProductAddRuleChoice> | null) {
    super();
    this.initialize(data);
  }
}
