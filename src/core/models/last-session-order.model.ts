import { BaseModel, ModelData, withModels } from './base.model';
import { Basket } from './basket.model';
import { Order } from './order.model';
import { SubmitPayment } from './submit-payment.model';

/** The order just placed, kept for the confirmation page. */
export class LastSessionOrder extends BaseModel {
  basket?: Basket;
  /** Of the payment only methods, amounts, tips and the wish to save it: the rest is card data and not kept. */
  paymentData?: SubmitPayment;
  orderResponse?: Order;
  /** By this device's own clock, in milliseconds. */
  placedAt?: number;

  constructor(data?: ModelData<LastSessionOrder> | null) {
    super();
    this.initialize(withModels(data, { basket: Basket, paymentData: SubmitPayment, orderResponse: Order }));
  }
}
