import { BaseModel, ModelData, withModels } from './base.model';
import { Basket } from './basket.model';
import { Order } from './order.model';
import { SubmitPayment } from './submit-payment.model';

/** The last order, stored for the confirmation page. */
export class LastSessionOrder extends BaseModel {
  basket?: Basket;
  /** Only methods, amounts, tips and whether to save them. Card data is never stored. */
  paymentData?: SubmitPayment;
  orderResponse?: Order;
  /** In milliseconds, by the clock of this device. */
  placedAt?: number;

  constructor(data?: ModelData<LastSessionOrder> | null) {
    super();
    this.initialize(withModels(data, { basket: Basket, paymentData: SubmitPayment, orderResponse: Order }));
  }
}
