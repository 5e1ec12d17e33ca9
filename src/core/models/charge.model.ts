/*
 * Plain records for the amounts that change an order's price: discounts, fees, donations and
 * taxes. Each constructor copies its data over the defaults without calculating anything.
 */
import { BaseModel, ModelData } from './base.model';

export class Discount extends BaseModel {
  description: string | null = null;
  /**
   * Stays 0 if the record has no amount. `Basket` copies the first discount's amount to
   * `coupondiscount`.
   */
  amount = 0;
  type: string | null = null;

  constructor(data?: ModelData<Discount> | null) {
    super();
    this.initialize(data);
  }
}

export class Fee extends BaseModel {
  description!: string;
  amount!: number;
  note?: string | null;

  constructor(data?: ModelData<Fee> | null) {
    super();
    this.initialize(data);
  }
}

export class Donation extends BaseModel {
  description!: string;
  amount!: number;

  constructor(data?: ModelData<Donation> | null) {
    super();
    this.initialize(data);
  }
}

export class Tax extends BaseModel {
  label: string | null = null;
  tax: number = null!;

  constructor(data?: ModelData<Tax> | null) {
    super();
    this.initialize(data);
  }
}
