/**
 * The same product has an id of its own in each restaurant: the restaurant's id, then the one that it has in the whole
 * chain. Options and their groups do it the same way, with longer numbers.
 */
const PRODUCTS = 10_000;
const OPTIONS = 100_000;

export const productIdAt = (storeId: number, chainId: number) => storeId * PRODUCTS + chainId;
export const optionIdAt = (storeId: number, chainId: number) => storeId * OPTIONS + chainId;

/** The restaurant and the chain id that an id is made of. */
export const readProductId = (id: number) => ({ storeId: Math.floor(id / PRODUCTS), chainId: id % PRODUCTS });
export const readOptionId = (id: number) => ({ storeId: Math.floor(id / OPTIONS), chainId: id % OPTIONS });
