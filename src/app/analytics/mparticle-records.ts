import { BasketProduct } from '../../core/models/basket-product.model';
import { Product } from '../../core/models/product.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { MParticleProductData } from '../../core/native/mparticle';

/** A favourite order: its name, then what is in it. */
export function orderEntry(name: string, products?: Pick<BasketProduct, 'name'>[] | null): string {
  return `${name}|${(products ?? []).map((product) => product.name).join(',')}`;
}

/** A restaurant: its number, its address and its market. */
export function restaurantEntry({ extref, streetaddress, city, state, zip, gorvel }: Restaurant): string {
  return `${extref}|${streetaddress} ${city},${state} ${zip}|${gorvel?.dma_code ?? ''}`;
}

/** Some pieces of one product; what the restaurant notes about it stands with the product of the menu. */
export function productData(
  { name, cost, quantity }: Pick<MParticleProductData, 'name' | 'cost' | 'quantity'>,
  menuProduct?: Pick<Product, 'metadata'>,
): MParticleProductData {
  const notes = menuProduct?.metadata ?? [];
  const attributes = notes.length ? Object.fromEntries(notes.map(({ key, value }) => [key, value])) : '';
  return { name, sku: name, cost, quantity, attributes };
}
