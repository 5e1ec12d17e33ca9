import { BaseModel, ModelData } from './base.model';

/** The response when a member saves a favourite restaurant. */
export class FavoriteRestaurantAnswer extends BaseModel {
  id!: number;
  name!: string;

  constructor(data?: ModelData<FavoriteRestaurantAnswer> | null) {
    super();
    this.initialize(data);
  }
}
