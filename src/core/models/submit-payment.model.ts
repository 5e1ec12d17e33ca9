import { BaseModel, ModelData, withModels } from './base.model';

/** A value that a payment method needs, such as a gift card's number or PIN. */
export class BillingFieldValue extends BaseModel {
  name: string | null = null;
  value: string | null = null;

  constructor(data?: ModelData<BillingFieldValue> | null) {
    super();
    this.initialize(data);
  }
}

/** A part of the total, and how it is paid. */
export class PaymentBillingAccount extends BaseModel {
  /** "creditcard", "creditcardtoken", "billingaccount", "storedvalue", "cash", "digitalwallet" or "prepaid". */
  billingmethod = 'creditcard';
  billingschemeid: number | null = null;
  amount: number | null = null;
  tipportion = 0;
  cardnumber: string | null = null;
  expiryyear: number | string | null = null;
  expirymonth: number | string | null = null;
  cvv: string | null = null;
  zip: string | null = null;
  country: string | null = null;
  streetaddress = '';
  streetaddress2 = '';
  city = '';
  state = '';
  saveonfile: boolean | string = false;
  transactionid: string | null = null;
  billingfields: BillingFieldValue[] = [];
  /** The saved account to pay with. */
  billingaccountid?: string | null;
  /** A card from an external form. */
  token?: string | null;
  cardtype?: string | null;
  cardlastfour?: string | null;

  constructor(data?: ModelData<PaymentBillingAccount> | null) {
    super();
    this.initialize(withModels(data, { billingfields: BillingFieldValue }));
  }
}

/** The request body that submits a basket. */
export class SubmitPayment extends BaseModel {
  firstname: string | null = null;
  lastname: string | null = null;
  emailaddress: string | null = null;
  contactnumber: string | null = null;
  reference = '';
  orderref = '';
  /** "user" for a signed-in member. */
  usertype = 'guest';
  authtoken: string | null = null;
  guestoptin = false;
  saveonfile: boolean | string = false;
  billingaccounts: PaymentBillingAccount[] = [];
  token = '';
  billingmethod = '';
  cardtype = '';
  cardlastfour = '';
  zip = '';
  billingschemeid: number | null = null;
  expiryyear: number | string | null = null;
  expirymonth: number | string | null = null;

  constructor(data?: ModelData<SubmitPayment> | null) {
    super();
    this.initialize(withModels(data, { billingaccounts: PaymentBillingAccount }));
  }
}
