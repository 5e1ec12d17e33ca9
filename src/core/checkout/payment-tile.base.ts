import { DestroyRef, Directive, ElementRef, Input, OnInit, inject, input, output, viewChildren } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, merge, Observable } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Basket } from '../models/basket.model';
import { BillingAccount, BillingScheme, GiftCardBalance } from '../models/billing.model';
import { Order } from '../models/order.model';
import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { TemplateService } from '../util/template.service';
import { ApplePayServiceDIToken, WalletContact } from './apple-pay';
import {
  applePayAccount,
  applePayBody,
  nativeWalletCard,
  NativeWalletPayment,
  newGiftCardAccount,
  payInStoreAccount,
  prepaidBody,
  savedAccount,
  webWalletCard,
  WebWalletToken,
} from './payment-accounts';
import { PaymentChange, PaymentContainer, PaymentType } from './payment-container.model';
import { newCardForm, newGiftCardForm, PaymentForm, plainForm, prepaidForm } from './payment-forms';
import type { PaymentMethodBase } from './payment-method.base';
import { givenUpFor, paymentSplit } from './payment-split';
import { GooglePayProvider, PrepaidProvider, PrepaidTrigger } from './prepaid-provider';

export type PaymentTileKind =
  'newCard' | 'savedCard' | 'newGiftCard' | 'savedGiftCard' | 'payInStore' | 'applePay' | 'prepaid';

/**
 * One way to pay at the checkout. This layer chooses and gives up tiles, shares the total among them and says at the end
 * what the tile pays.
 */
@Directive()
export abstract class PaymentTileBase implements OnInit {
  protected readonly ordering = inject(OloOrderingService);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly scripts = inject(TemplateService);
  protected readonly applePay = inject(ApplePayServiceDIToken);
  protected readonly destroyRef = inject(DestroyRef);

  // These begin as the page says; from then on the tile changes them itself.
  @Input({ required: true }) type!: string;
  @Input({ required: true }) billingScheme!: BillingScheme;
  @Input() billingSchemeAccount: BillingAccount | null = null;
  @Input() isAdded = false;
  @Input() isSelected = false;

  readonly paymentContainer = input.required<PaymentContainer>();
  /** Every container of the page, read anew each time. */
  readonly paymentList = input.required<readonly PaymentContainer[]>();
  readonly addedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly selectedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly deletedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly prepaidRef = input<PrepaidProvider | null>(null);
  readonly googlePayRef = input<GooglePayProvider | null>(null);

  readonly addedEvent = output<PaymentMethodBase>();
  readonly deletedEvent = output<PaymentMethodBase>();
  /** Chosen or given up. The page answers by publishing the change on `selectedSubject`. */
  readonly selectedEvent = output<PaymentMethodBase>();
  /** The guest wants to pay right here, with the tile's own button. */
  readonly submitEvent = output<PaymentMethodBase>();

  protected readonly googlePayHolders = viewChildren<ElementRef<HTMLElement>>('googlePayHolder');

  kind: PaymentTileKind | null = null;
  /** None while the tile can't be used: it shows nothing then, and can't be selected. */
  paymentForm: PaymentForm | null = null;
  basket?: Basket | null;
  /** The balance of a gift card, once it is known. */
  giftCardData: GiftCardBalance | null = null;
  /** A gift card has been looked up, or a new card exchanged for what the order takes. */
  isSubmitted = false;
  /** Cards are taken by an outside form. */
  readonly oloPay = !!CoreEnvironment.olopay;
  private disabled = false;

  /** This tile, under the name of the last layer. */
  protected abstract readonly self: PaymentMethodBase;
  protected abstract startCard(): void;
  protected abstract startGiftCard(): void;
  protected abstract checkCard(): Promise<true>;
  protected abstract checkGiftCard(): Promise<true>;
  protected abstract cardAccount(): PaymentBillingAccount;

  get authentication(): User | null | undefined {
    return this.state().authentication;
  }

  get creditCardForm(): PaymentForm | null {
    return this.kind === 'newCard' ? this.paymentForm : null;
  }

  get savedCreditCardForm(): PaymentForm | null {
    return this.kind === 'savedCard' ? this.paymentForm : null;
  }

  get applePayForm(): PaymentForm | null {
    return this.kind === 'applePay' ? this.paymentForm : null;
  }

  ngOnInit(): void {
    this.paymentContainer().instance = this.self;
    this.basket = this.state().basket;
    this.kind = this.findKind();
    this.initPayment();
    this.follow(this.selectedSubject(), ({ changed }) => changed === this.self && this.paymentMethodSelected());
    this.follow(merge(this.addedSubject(), this.deletedSubject()), () => this.calculatePayments());
    this.follow(this.selectors.basket, (basket) => {
      this.basket = basket;
      this.calculatePayments();
    });
    // The page is just being drawn: news would change what stands there already.
    void Promise.resolve().then(() => this.announce());
  }

  /** Without effect on a tile that shows nothing. */
  select(): void {
    this.paymentForm?.controls.selected.setValue(true);
  }

  deselect(): void {
    this.paymentForm?.controls.selected.setValue(false);
  }

  enable(): void {
    this.disabled = false;
  }

  disable(): void {
    this.disabled = true;
  }

  /** Gift cards pay for everything, this tile isn't needed. */
  isDisabled(): boolean {
    return this.disabled;
  }

  addedMethod(): void {
    this.isAdded = true;
  }

  remove(): void {
    this.deletedEvent.emit(this.self);
  }

  /** Takes the saved account as it stands now. */
  renew(account: BillingAccount): void {
    this.billingSchemeAccount = account;
    this.giftCardData = this.isGiftCard() ? account.balance : null;
    this.calculatePayments();
  }

  getAmount(): number {
    return this.paymentForm?.controls.amount.value ?? 0;
  }

  setAmount(amount: number): void {
    this.paymentForm?.controls.amount.setValue(amount);
  }

  setTip(tip: number): void {
    this.paymentForm?.controls.tipportion.setValue(tip);
  }

  isSavedPaymentMethod(): boolean {
    return !!this.billingSchemeAccount;
  }

  isGiftCard(): boolean {
    return this.type === PaymentType.GiftCard;
  }

  isPayInStore(): boolean {
    return this.type === PaymentType.PayInStore;
  }

  isApplePay(): boolean {
    return this.type === PaymentType.External;
  }

  isPrepaid(): boolean {
    return this.type === PaymentType.Prepaid;
  }

  /** Selects the tile and asks the page to pay with it at once. */
  triggerSubmitEvent(): void {
    this.select();
    setTimeout(() => this.whileAlive(() => this.submitEvent.emit(this.self)), 50);
  }

  /** Shares total and tip among all tiles of the page. True when gift cards pay for everything. */
  calculatePayments(): boolean {
    const tiles = this.tilesInUse();
    if (!this.basket || !tiles.length) return false;
    const { covered, shares } = paymentSplit(tiles, this.basket.total, this.basket.tip ?? 0);
    for (const tile of tiles) {
      const { amount, tip } = shares.get(tile) ?? { amount: 0, tip: 0 };
      tile.setAmount(amount);
      tile.setTip(tip);
      if (!covered || shares.has(tile) || tile.isPayInStore()) tile.enable();
      else {
        tile.disable();
        if (tile.isSelected) tile.deselect();
      }
    }
    return covered;
  }

  /**
   * Resolves when the tile can pay, or isn't asked to. With `restrict` only tiles of this `type` are judged, and a gift card
   * that waits to be filled in comes forward by refusing.
   */
  async valid(restrict = false, type = ''): Promise<true> {
    if (restrict && this.type !== type) return true;
    if (this.kind === 'newGiftCard' && !this.isSubmitted) {
      if (this.isSelected) return this.checkGiftCard();
      if (!restrict) return true;
      this.select();
      throw new Error('Please fill in this gift card first.');
    }
    return this.kind === 'newCard' && this.isSelected ? this.checkCard() : true;
  }

  /** What the tile pays, in the platform's words. `payment` and `contact` come from a wallet's sheet. */
  async submit(payment?: unknown, contact?: WalletContact | null): Promise<PaymentBillingAccount | null> {
    const { paymentForm: form, billingScheme: scheme, billingSchemeAccount: saved } = this;
    if (!form || !this.isSelected) return null;
    switch (this.kind) {
      case 'newCard':
        return this.cardAccount();
      case 'savedCard':
        return savedAccount(form, saved!.accountid, scheme);
      case 'savedGiftCard':
        return savedAccount(form, saved!.accountid);
      case 'newGiftCard':
        return newGiftCardAccount(form, scheme);
      case 'payInStore':
        return payInStoreAccount(form);
      case 'applePay':
        return applePayAccount(form, scheme, this.walletCard(payment), contact);
      default:
        return null;
    }
  }

  /** How the order is sent when this tile does not leave that to the page. */
  getCheckoutOverrideFunc(order: SubmitPayment): (() => Promise<Order>) | null {
    const { basket, paymentForm: form } = this;
    if (!basket || !form) return null;
    // Built when it is sent: the member's token comes into the order last.
    if (this.kind === 'applePay') return () => this.ordering.makeBasketPayment(basket, applePayBody(order));
    if (this.kind !== 'prepaid') return null;
    return () => this.ordering.submitBasket(basket, prepaidBody(order, form, this.authentication));
  }

  protected createCreditCardForm(): PaymentForm {
    return newCardForm(this.billingScheme, this.oloPay && !CoreEnvironment.isMobileApp);
  }

  protected follow<T>(stream: Observable<T>, action: (value: T) => void): void {
    stream.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(action);
  }

  /** An output that is used after its tile has gone throws. */
  protected whileAlive(action: () => void): void {
    if (!this.destroyRef.destroyed) action();
  }

  protected tilesInUse(): PaymentMethodBase[] {
    return this.paymentList().flatMap(({ instance }) => (instance?.paymentForm ? [instance] : []));
  }

  private findKind(): PaymentTileKind | null {
    const isSaved = this.isSavedPaymentMethod();
    if (isSaved && CoreEnvironment.giftCardTypes?.includes(this.type)) this.type = PaymentType.GiftCard;
    switch (this.type) {
      case PaymentType.CreditCard:
        return isSaved ? 'savedCard' : 'newCard';
      case PaymentType.GiftCard:
        return isSaved ? 'savedGiftCard' : 'newGiftCard';
      case PaymentType.PayInStore:
        return 'payInStore';
      case PaymentType.External:
        return 'applePay';
      case PaymentType.Prepaid:
        return 'prepaid';
      default:
        return null;
    }
  }

  private initPayment(): void {
    switch (this.kind) {
      case 'newCard':
        this.useForm(this.createCreditCardForm());
        return this.startCard();
      case 'newGiftCard':
        this.useForm(newGiftCardForm());
        return this.startGiftCard();
      case 'prepaid':
        return void this.startPrepaid();
      case null:
        return;
      default:
        this.giftCardData = this.isGiftCard() ? (this.billingSchemeAccount?.balance ?? null) : null;
        this.useForm(plainForm());
    }
  }

  private useForm(form: PaymentForm): void {
    this.paymentForm = form;
    this.follow(form.controls.selected.valueChanges, (selected) => {
      this.isSelected = selected;
      this.selectedEvent.emit(this.self);
    });
  }

  private announce(): void {
    this.whileAlive(() => {
      if (this.isAdded) this.addedEvent.emit(this.self);
      if (this.isSelected) this.select();
    });
  }

  private paymentMethodSelected(): void {
    if (this.isSelected && this.basket) {
      const canSplit = this.state().selectedLocation?.supportssplitpayments === true;
      const others = givenUpFor(this.self, this.tilesInUse(), this.basket.total, canSplit);
      others.forEach((tile) => tile.deselect());
    }
    this.calculatePayments();
  }

  private walletCard(payment: unknown) {
    if (!payment || typeof payment !== 'object') throw new Error('Please pay with the Apple Pay button.');
    if (this.applePay.isAvailableForIOS()) return nativeWalletCard(payment as NativeWalletPayment);
    return webWalletCard(payment as WebWalletToken);
  }

  /** The provider takes the money for orders that begin at once; without one the tile stays out of sight. */
  private async startPrepaid(): Promise<void> {
    const { prepaidProvider } = CoreEnvironment;
    const provider = this.prepaidRef();
    if (!prepaidProvider || !provider || !this.basket?.inASAPMode()) return;
    await provider.initialize(this.self);
    await Promise.all((prepaidProvider.scripts ?? []).map((address) => this.scripts.loadScript(address)));
    this.useForm(prepaidForm());
    const holders = this.googlePayHolders().map(({ nativeElement }) => nativeElement);
    this.googlePayRef()?.setUpGooglePay(holders, () => provider.triggerPrepaid(PrepaidTrigger.GooglePay));
  }

  // For other brands.

  getTip(): number {
    return this.paymentForm?.controls.tipportion.value ?? 0;
  }

  isCreditCard(): boolean {
    return this.type === PaymentType.CreditCard;
  }

  triggerPrepaidApplePay(): void {
    this.prepaidRef()?.triggerPrepaid(PrepaidTrigger.ApplePay);
  }
}
