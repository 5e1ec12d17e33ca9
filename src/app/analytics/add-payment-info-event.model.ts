import { CheckoutConversionEvent } from '../../core/state/event.models';

type Fields = Pick<CheckoutConversionEvent, 'location' | 'lastSessionOrder' | 'products' | 'paymentType'>;

/** The payment of a placed order. Keeps the given records without copying them. */
export class AddPaymentInfoEvent implements Fields {
  location?: Fields['location'];
  lastSessionOrder!: Fields['lastSessionOrder'];
  products!: Fields['products'];
  paymentType?: string;

  constructor(data: Fields) {
    Object.assign(this, data);
  }
}
