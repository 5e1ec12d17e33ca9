import { BaseModel, ModelData } from './base.model';

/** A question of a restaurant to its guests, such as the colour of the car. */
export class RestaurantCustomField extends BaseModel {
  required = false;
  validationregex: string | null = null;
  qualificationcriteria: string | null = null;
  label: string = null!;
  id = 0;

  constructor(data?: ModelData<RestaurantCustomField> | null) {
    super();
    this.initialize(data);
  }
}

/** A question in a basket or order, with its answer, if any. */
export class OrderCustomField extends BaseModel {
  isrequired = true;
  scope: string | null = null;
  validationregex: string | null = null;
  value: string | null = null;
  label: string | null = null;
  id = 0;

  constructor(data?: ModelData<OrderCustomField> | null) {
    super();
    this.initialize(data);
  }
}

/** Returns the field with a copy of the wanted time, which some restaurants read. */
export function wantedTimeField(fields?: OrderCustomField[] | null): OrderCustomField | undefined {
  return fields?.find(({ label }) => label === 'timewanted');
}
