import {
  DestroyRef,
  Directive,
  ElementRef,
  Input,
  OnInit,
  inject,
  input,
  output,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, filter, from, merge, Observable, timer } from 'rxjs';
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
import { CardFields } from './card-fields';
import { CardFieldLook, CardProvider, plainCardFields } from './card-provider';
import { CaptchaWidget, GiftCardEntry } from './gift-card-entry';
import {
  applePayAccount,
  applePayBody,
  newGiftCardAccount,
  payInStoreAccount,
  prepaidBody,
  savedAccount,
  walletCard,
} from './payment-accounts';
import { PaymentAmounts } from './payment-amounts';
import { PaymentChange, PaymentContainer, PaymentType } from './payment-container.model';
import { newCardForm, PaymentForm, plainForm, prepaidForm } from './payment-forms';
import { GooglePayProvider, PrepaidProvider, PrepaidTrigger } from './prepaid-provider';

type Kind = 'newCard' | 'savedCard' | 'newGiftCard' | 'savedGiftCard' | 'payInStore' | 'applePay' | 'prepaid';

/** The kind of a new payment, then that of a saved account. */
const KINDS: Record<string, [Kind, Kind?] | undefined> = {
  [PaymentType.CreditCard]: ['newCard', 'savedCard'],
  [PaymentType.GiftCard]: ['newGiftCard', 'savedGiftCard'],
  [PaymentType.PayInStore]: ['payInStore'],
  [PaymentType.External]: ['applePay'],
  [PaymentType.Prepaid]: ['prepaid'],
};

/**
 * One way to pay at the checkout, shown as a tile. It has the form and the selection, and returns the payment for the
 * order. Its parts share the total among all tiles, and check the card or gift card that the guest enters.
 */
@Directive()
export abstract class PaymentMethodBase implements OnInit {
  readonly ordering = inject(OloOrderingService);
  protected readonly selectors = inject(AppStateSelectors);
  readonly state = this.selectors.now;
  protected readonly scripts = inject(TemplateService);
  protected readonly applePay = inject(ApplePayServiceDIToken);
  protected readonly destroyRef = inject(DestroyRef);

  // The page sets the first values. Later the tile changes them itself.
  @Input({ required: true }) type!: string;
  @Input({ required: true }) billingScheme!: BillingScheme;
  @Input() billingSchemeAccount: BillingAccount | null = null;
  @Input() isAdded = false;
  @Input() isSelected = false;

  readonly paymentContainer = input.required<PaymentContainer>();
  /** All containers of the page. The page changes this array, so read it each time. */
  readonly paymentList = input.required<readonly PaymentContainer[]>();
  readonly addedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly selectedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly deletedSubject = input<Observable<PaymentChange>>(EMPTY);
  readonly prepaidRef = input<PrepaidProvider | null>(null);
  readonly googlePayRef = input<GooglePayProvider | null>(null);

  readonly addedEvent = output<PaymentMethodBase>();
  readonly deletedEvent = output<PaymentMethodBase>();
  /** Emits when the tile is selected or deselected. The page then publishes the change on `selectedSubject`. */
  readonly selectedEvent = output<PaymentMethodBase>();
  /** Emits when the guest pays with the tile's own button. */
  readonly submitEvent = output<PaymentMethodBase>();

  readonly captchaRef = viewChild<CaptchaWidget>('captchaRef');
  protected readonly googlePayHolders = viewChildren<ElementRef<HTMLElement>>('googlePayHolder');

  /** Part of the ids of the tile's elements. */
  readonly id = Math.random().toString(36).slice(2);
  kind: Kind | null = null;
  /** `null` while the tile can't be used. The tile is then empty, and can't be selected. */
  paymentForm: PaymentForm | null = null;
  /** The balance of a gift card, once it is known. */
  giftCardData: GiftCardBalance | null = null;
  /** Whether a new card or gift card was checked and can pay. */
  isSubmitted = false;
  /** Whether the gift card needs its PIN. */
  pin = false;
  /** A value of `CardProvider`, or `null` until the fields of the card are ready. */
  currentPCI: string | null = null;
  /** Resolves when the fields of the card are ready or have failed. */
  ccProxyInitBusy?: Promise<void>;
  /** Whether an outside form handles the cards. */
  readonly oloPay = !!CoreEnvironment.olopay;
  private disabled = false;

  readonly amounts = new PaymentAmounts(this);
  readonly cardFields = new CardFields(this);
  readonly giftCard = new GiftCardEntry(this);

  get basket(): Basket | null | undefined {
    return this.state().basket;
  }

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
    this.paymentContainer().instance = this;
    const isSaved = this.isSavedPaymentMethod();
    // The gift cards of a brand may have a type of their own.
    if (isSaved && CoreEnvironment.giftCardTypes?.includes(this.type)) this.type = PaymentType.GiftCard;
    const [newKind, savedKind] = KINDS[this.type] ?? [];
    this.kind = (isSaved && savedKind) || newKind || null;
    this.initPayment();
    this.follow(this.selectedSubject(), ({ changed }) => {
      if (changed !== this) return;
      if (this.isSelected) this.amounts.deselectOthers();
      this.calculatePayments();
    });
    // Both streams begin with a record without a tile.
    const otherTiles = merge(this.addedSubject(), this.deletedSubject()).pipe(filter(({ changed }) => !!changed));
    this.follow(merge(this.selectors.basket, otherTiles), () => this.calculatePayments());
    // Wait for the end of the current change detection, because these events change what the page shows.
    this.follow(from(Promise.resolve()), () => {
      if (this.isAdded) this.addedEvent.emit(this);
      if (this.isSelected) this.select();
    });
  }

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

  /** Whether the tile can't be selected, because gift cards pay for everything. */
  isDisabled(): boolean {
    return this.disabled;
  }

  remove(): void {
    this.deletedEvent.emit(this);
  }

  /** Updates the saved account, for example its balance. */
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

  /** Selects the tile, then asks the page to pay with it. */
  triggerSubmitEvent(): void {
    this.select();
    this.follow(timer(50), () => this.submitEvent.emit(this));
  }

  /** Shares total and tip among all tiles of the page. Returns whether gift cards pay for everything. */
  calculatePayments(): boolean {
    return this.amounts.share();
  }

  /**
   * Resolves if the tile can pay, or isn't selected. With `restrict`, only tiles of this `type` are checked, and a gift
   * card that isn't filled in selects itself and throws.
   */
  async valid(restrict = false, type = ''): Promise<true> {
    if (restrict && this.type !== type) return true;
    if (this.kind === 'newCard' && this.isSelected) await this.cardFields.check();
    if (this.kind === 'newGiftCard' && !this.isSubmitted) {
      if (this.isSelected) await this.giftCard.check();
      else if (restrict) {
        this.select();
        throw new Error('Please fill in this gift card first.');
      }
    }
    return true;
  }

  /** Checks what the guest has entered. The fields show what is wrong. */
  async validateBalance(): Promise<void> {
    await this.valid().catch(() => undefined);
    this.resetCaptcha();
  }

  resetCaptcha(): void {
    this.giftCard.resetCaptcha();
  }

  /** Returns the tile's payment for the order, if any. `payment` and `contact` come from a wallet's sheet. */
  async submit(payment?: unknown, contact?: WalletContact | null): Promise<PaymentBillingAccount | null> {
    const { paymentForm: form, billingScheme: scheme, billingSchemeAccount: saved } = this;
    if (!form || !this.isSelected) return null;
    const accounts: Record<Kind, () => PaymentBillingAccount | null> = {
      newCard: () => this.cardFields.account(),
      savedCard: () => savedAccount(form, saved!.accountid, scheme),
      newGiftCard: () => newGiftCardAccount(form, scheme),
      savedGiftCard: () => savedAccount(form, saved!.accountid),
      payInStore: () => payInStoreAccount(form),
      applePay: () => applePayAccount(form, scheme, walletCard(payment, this.applePay.isAvailableForIOS()), contact),
      prepaid: () => null,
    };
    return accounts[this.kind!]();
  }

  /** Returns how this tile sends the order itself, or `null` if the page sends it. */
  getCheckoutOverrideFunc(order: SubmitPayment): (() => Promise<Order>) | null {
    const { basket, paymentForm: form } = this;
    if (!basket || !form) return null;
    const isInFrame = this.kind === 'newCard' && this.currentPCI === CardProvider.OloCheckout;
    if (isInFrame) return () => this.cardFields.payInFrame(order);
    // Build the body only when it is sent, because the member's token is added to the order last.
    if (this.kind === 'applePay') return () => this.ordering.makeBasketPayment(basket, applePayBody(order));
    if (this.kind !== 'prepaid') return null;
    return () => this.ordering.submitBasket(basket, prepaidBody(order, form, this.authentication));
  }

  createCreditCardForm(): PaymentForm {
    return newCardForm(this.billingScheme, this.oloPay && !CoreEnvironment.isMobileApp);
  }

  /** Resolves when the elements for the hosted fields exist. Brands that render them later override this method. */
  async fieldsRendered(): Promise<unknown> {
    return undefined;
  }

  /** Returns the look of the hosted fields, because our styles don't reach them. */
  cardFieldLook(): CardFieldLook {
    return plainCardFields(screen.height);
  }

  /** Shows the tile, so that it can be selected. */
  useForm(form: PaymentForm): void {
    this.paymentForm = form;
    this.follow(form.controls.selected.valueChanges, (selected) => {
      this.isSelected = selected;
      this.selectedEvent.emit(this);
    });
  }

  /** Subscribes until the tile is removed. */
  follow<T>(stream: Observable<T>, action: (value: T) => void): void {
    stream.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(action);
  }

  private initPayment(): void {
    if (!this.kind) return;
    if (this.kind === 'newCard') return this.cardFields.start();
    if (this.kind === 'newGiftCard') return this.giftCard.start();
    if (this.kind === 'prepaid') return void this.startPrepaid();
    if (this.kind === 'savedGiftCard') this.giftCardData = this.billingSchemeAccount!.balance;
    this.useForm(plainForm());
  }

  /** Shows the tile if there is a provider, but only for ASAP orders, because the provider takes the money first. */
  private async startPrepaid(): Promise<void> {
    const { prepaidProvider } = CoreEnvironment;
    const provider = this.prepaidRef();
    if (!prepaidProvider || !provider || !this.basket?.inASAPMode()) return;
    await provider.initialize(this);
    await Promise.all((prepaidProvider.scripts ?? []).map((address) => this.scripts.loadScript(address)));
    this.useForm(prepaidForm());
    const holders = this.googlePayHolders().map(({ nativeElement }) => nativeElement);
    this.googlePayRef()?.setUpGooglePay(holders, () => provider.triggerPrepaid(PrepaidTrigger.GooglePay));
  }

  // For other brands.

  getPCIProvider(): string | undefined {
    return this.cardFields.getProvider();
  }

  updateCaptcha(answer: string | null): void {
    this.giftCard.updateCaptcha(answer);
  }

  addedMethod(): void {
    this.isAdded = true;
  }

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
