/*
 * Models the payment methods of a basket, along with saved accounts and their balances.
 * Constructing a `BillingScheme` builds the whole tree: `withModels` converts its settings, fields
 * and accounts, and each account converts its own balance. Every constructor calls `initialize`
 * after `super()`, because field defaults are assigned when `super()` returns and would overwrite
 * anything copied earlier.
 */
import { BaseModel, ModelData, withModels } from './base.model';

export class BillingSetting extends BaseModel {
  name: string = null!;
  value: string = null!;

  constructor(data?: ModelData<BillingSetting> | null) {
    super();
    this.initialize(data);
  }
}

/** A form field of a payment method. */
export class BillingField extends BaseModel {
  name: string = null!;
  type: string = null!;
  label: string = null!;
  minlength = 0;
  maxlength = 0;
  isMandatory = true;

  constructor(data?: ModelData<BillingField> | null) {
    super();
    this.initialize(data);
  }
}

export class GiftCardBalance extends BaseModel {
  success = false;
  balance = 0;
  message = '';

  constructor(data?: ModelData<GiftCardBalance> | null) {
    super();
    this.initialize(data);
  }
}

/**
 * Starts with `null` where `GiftCardBalance` has `false` and 0, so an absent result stays distinct
 * from a failed check or an empty account.
 */
export class AccountBalance extends BaseModel {
  success: boolean | null = null;
  balance: number | null = null;
  message: string | null = null;

  constructor(data?: ModelData<AccountBalance> | null) {
    super();
    this.initialize(data);
  }
}

/** A card or gift card that the member has saved. */
abstract class SavedAccount extends BaseModel {
  accountid: string = null!;
  accountidstring: string | null = null;
  accounttype: string = null!;
  cardtype: string | null = null;
  cardsuffix: string = null!;
  description: string | null = null;
  expiration: string | null = null;
}

/** A saved account in the `BillingScheme` of a basket. */
export class BillingAccount extends SavedAccount {
  removable = true;
  isdefault = true;
  balance: GiftCardBalance | null = null;

  constructor(data?: ModelData<BillingAccount> | null) {
    super();
    this.initialize(withModels(data, { balance: GiftCardBalance }));
    // Must follow `initialize`, which would otherwise put the plain id back. With
    // `accountidstring` "77a" and `accountid` "77", the id becomes "77a"; a null or empty
    // `accountidstring` keeps "77".
    this.accountid = this.accountidstring || this.accountid;
  }
}

/** A saved account in the member's own list. */
export class UserBillingAccount extends SavedAccount {
  removable: boolean | null = null;
  /**
   * Differs from `BillingAccount`, whose default is true: here an account is the default one only
   * if the record says so.
   */
  isdefault = false;
  balance: AccountBalance | null = null;

  constructor(data?: ModelData<UserBillingAccount> | null) {
    super();
    this.initialize(withModels(data, { balance: AccountBalance }));
    this.accountid = this.accountidstring || this.accountid;
  }
}

/** A payment method for a basket. */
export class BillingScheme extends BaseModel {
  id: number = null!;
  name: string = null!;
  /** "creditcard", "giftcard", "payinstore", "external" or "prepaid". */
  type: string = null!;
  cancheckbalance = true;
  supportsfulladdresscollection = true;
  supportssaveonfile = true;
  billingsettings: BillingSetting[] = [];
  fields: BillingField[] = [];
  accounts: BillingAccount[] = [];

  constructor(data?: ModelData<BillingScheme> | null) {
    super();
    this.initialize(
      withModels(data, { billingsettings: BillingSetting, fields: BillingField, accounts: BillingAccount }),
    );
  }
}
