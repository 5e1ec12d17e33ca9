import { Basket } from '../models/basket.model';

/** The parts of a basket that a guest agrees to when they place an order. */
export type Terms = Pick<Basket, 'id' | 'vendorid' | 'total' | 'timewanted'>;

export function termsOf({ id, vendorid, total, timewanted }: Basket): Terms {
  return { id, vendorid, total, timewanted };
}

export function isAgreed(terms: Terms, basket?: Basket | null): boolean {
  return (
    basket?.id === terms.id &&
    basket.vendorid === terms.vendorid &&
    basket.total === terms.total &&
    basket.timewanted?.valueOf() === terms.timewanted?.valueOf()
  );
}
