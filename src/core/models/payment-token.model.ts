import { BaseModel, ModelData } from './base.model';

/** A token for the ordering platform's card fields. Its lifetime starts when the model is created. */
export class OloCheckoutPaymentToken extends BaseModel {
  accesstoken!: string;
  ttlInHours = 2;
  /** Milliseconds since 1970. */
  createdAt = Date.now();

  constructor(data?: ModelData<OloCheckoutPaymentToken> | null) {
    super();
    this.initialize(data);
  }

  get isValid(): boolean {
    return Math.floor((Date.now() - this.createdAt) / 3_600_000) < this.ttlInHours;
  }
}

/** The card proxy's aliases for a card number and security code. */
export class TokenizedTransaction extends BaseModel {
  transactionId!: string;
  aliasCC!: string;
  aliasCVV!: string;

  constructor(data?: ModelData<TokenizedTransaction> | null) {
    super();
    this.initialize(data);
  }
}

export class TransactionIdAnswer extends BaseModel {
  transactionId!: string;
  orderId!: string;

  constructor(data?: ModelData<TransactionIdAnswer> | null) {
    super();
    this.initialize(data);
  }
}
