import { CheckoutConversionEvent } from '../../core/state/event.models';

type Fields = Pick<CheckoutConversionEvent, 'location' | 'lastSessionOrder' | 'products' | 'paymentType'>;

/** How an order was paid. Contains the page's own records, not copies. */
export class AddPaymentInfoEvent implements Fields {
  location!: Fields['location'];
  lastSessionOrder!: Fields['lastSessionOrder'];
  products!: Fields['products'];
  paymentType?: string;

  constructor(data: Fields) {
    Object.assign(this, data);
  }
}
