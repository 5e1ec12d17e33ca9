/**
 * A product has another id in each restaurant: the restaurant's id, then four digits of the chain-wide id. Options and
 * groups have five digits.
 */
const PRODUCTS = 10_000;
const OPTIONS = 100_000;

export const productIdAt = (storeId: number, chainId: number) => storeId * PRODUCTS + chainId;
export const optionIdAt = (storeId: number, chainId: number) => storeId * OPTIONS + chainId;

/** Splits a product's id into restaurant and chain-wide id. */
export const readProductId = (id: number) => ({ storeId: Math.floor(id / PRODUCTS), chainId: id % PRODUCTS });
