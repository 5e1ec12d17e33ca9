import { BaseModel, ModelData, withModels } from './base.model';
import { BasketProduct } from './basket-product.model';
import type { Restaurant } from './restaurant.model';

export class FavoriteOrder extends BaseModel {
  id: number = null!;
  name: string = null!;
  vendorid: number = null!;
  vendorname: string = null!;
  disabled = true;
  online = true;
  products: BasketProduct[] = [];
  restaurant: Restaurant | null = null;
  error: unknown = null;
  success: unknown = null;

  constructor(data?: ModelData<FavoriteOrder> | null) {
    super();
    this.initialize(withModels(data, { products: BasketProduct }));
  }

  /** Whether both have the same number of lines, and this order has all menu products of the other. */
  equals(other: FavoriteOrder): boolean {
    return (
      this.products.length === other.products.length &&
      other.products.every((line) => this.products.some((own) => own.productid === line.productId))
    );
  }
}
