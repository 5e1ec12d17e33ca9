import { BaseModel, ModelData, withModels } from './base.model';
import { Basket } from './basket.model';
import { Order } from './order.model';
import { SubmitPayment } from './submit-payment.model';

/** The last order that was placed on this device. */
export class LastSessionOrder extends BaseModel {
  basket?: Basket;
  /** Only methods, amounts, tips and `saveonfile`. Card data is never stored. */
  paymentData?: SubmitPayment;
  orderResponse?: Order;
  /** In milliseconds, by the clock of this device. */
  placedAt?: number;

  constructor(data?: ModelData<LastSessionOrder> | null) {
    super();
    this.initialize(withModels(data, { basket: Basket, paymentData: SubmitPayment, orderResponse: Order }));
  }
}
