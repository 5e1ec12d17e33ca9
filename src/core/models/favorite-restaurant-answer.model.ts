import { BaseModel, ModelData } from './base.model';

/** What the platform answers when a restaurant becomes a favourite. */
export class FavoriteRestaurantAnswer extends BaseModel {
  id!: number;
  name!: string;

  constructor(data?: ModelData<FavoriteRestaurantAnswer> | null) {
    super();
    this.initialize(data);
  }
}
