import { DOCUMENT } from '@angular/common';
import { Directive, inject, viewChild } from '@angular/core';
import { Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { EMPTY, catchError, debounceTime, distinctUntilChanged, filter, first, from, switchMap } from 'rxjs';
import { GiftCardBalance } from '../models/billing.model';
import { Order } from '../models/order.model';
import { OloCheckoutPaymentToken } from '../models/payment-token.model';
import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import { CoreEnvironment } from '../settings/core-environment';
import { FormService } from '../shell/form.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { GenericTrackingEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';
import { SECOND, within } from '../util/within';
import {
  CardCheck,
  CardField,
  CardFieldLook,
  CardProvider,
  CardScripts,
  CheckoutFrame,
  listenTo,
  PciProxyTransaction,
  plainCardFields,
} from './hosted-card-fields';
import { newCardAccount, oloPayCard } from './payment-accounts';
import { PaymentSdk, PaymentSdkBase } from './payment-sdk.base';
import { PaymentTileBase } from './payment-tile.base';

/** What the page says when fields of a payment need another look; each field says the rest itself. */
const CHECK_FIELDS = 'Please check your payment information and try again.';
const NO_CARD_FIELDS = 'Card entry could not be loaded. Please try again, or choose another way to pay.';
const NO_ANSWER = 'Your card could not be checked. Please try again.';
const FRAME_FAILED = { event: 'event', category: 'Checkout', action: 'OLO-Fail', label: 'Failsafe' };
const FORCED_FAILURE =
  'PCI forcedOloIframeFailure... this is a dummy test error for QA purposes. The forcedOloIframeFailure flag will be ' +
  'ignored in production and this message will not be rendered.';

interface FrameError {
  code?: number | string;
  description: string;
}

/** Asks whether a person is there, and answers through `updateCaptcha` of the tile. */
interface CaptchaWidget {
  execute(): void;
  reset(): void;
}

/** An outside script may stay silent for ever; the guest must not wait that long. */
function fieldsWithin<T>(seconds: number, answer: Promise<T>): Promise<T> {
  return within(seconds * SECOND, answer, new Error(NO_ANSWER));
}

/**
 * One way to pay at the checkout, the behaviour of its tile; the brand draws it. This layer takes what the guest enters: it looks
 * up gift cards, and has the numbers and security codes of new cards typed into fields of an outside provider, so that they
 * never reach the app.
 */
@Directive()
export abstract class PaymentMethodBase extends PaymentTileBase {
  protected readonly self: PaymentMethodBase = this;
  protected readonly forms = inject(FormService);
  protected readonly oloPayRef: PaymentSdk = inject(PaymentSdkBase);
  protected readonly captchaRef = viewChild<CaptchaWidget>('captchaRef');
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  private readonly events = inject(EventStateActions);
  private readonly page = inject(DOCUMENT).defaultView as CardScripts | null;
  private readonly logger = new Logger('PaymentMethodBase');

  /** The gift card needs its PIN. */
  pin = false;
  /** Part of the ids of the elements that the hosted fields are drawn into. */
  readonly id = Math.random().toString(36).slice(2);
  /** Whose fields take the card, a value of `CardProvider`; none until they are ready. */
  currentPCI: string | null = null;
  /** Settles, never in failure, when the fields are ready or have failed. */
  ccProxyInitBusy?: Promise<void>;
  cardFieldsFailed = false;

  private captchaValue: string | null = null;
  private answerCaptcha?: (value: string | null) => void;
  private lookup?: { entry: string; answer: Promise<GiftCardBalance> };
  private frame?: CheckoutFrame;
  private frameToken?: OloCheckoutPaymentToken;
  /** What stands for the card in the order. */
  private card?: Record<string, unknown>;

  /** The guest is done with entering the card. What is wrong shows at the fields. */
  async validateBalance(): Promise<void> {
    await this.valid().catch(() => undefined);
    this.resetCaptcha();
  }

  updateCaptcha(answer: string | null): void {
    this.answerCaptcha?.(answer);
  }

  resetCaptcha(): void {
    this.answerCaptcha?.(null);
    this.captchaValue = null;
    this.captchaRef()?.reset();
  }

  placeholderId(field: CardField): string {
    return `${field}Placeholder_${this.id}`;
  }

  /** Also for another try after a failure. */
  loadCardFields(): void {
    this.cardFieldsFailed = false;
    this.ccProxyInitBusy = this.startProvider().catch((failure) => {
      this.report(failure);
      this.cardFieldsFailed = true;
    });
  }

  getPCIProvider(): string | undefined {
    const { activePciCheckoutProduct, oloCheckoutJs } = CoreEnvironment;
    const restaurant = this.state().selectedLocation;
    const wish = this.query.get('pci_payment_override') || restaurant?.gorvel?.primary_pci_provider;
    const isKnown = wish === CardProvider.Proxy || wish === CardProvider.OloCheckout;
    const provider = isKnown ? wish : activePciCheckoutProduct;
    return provider === CardProvider.OloCheckout && !oloCheckoutJs ? CardProvider.Proxy : provider;
  }

  override getCheckoutOverrideFunc(order: SubmitPayment): (() => Promise<Order>) | null {
    const isInFrame = this.kind === 'newCard' && this.currentPCI === CardProvider.OloCheckout;
    return isInFrame ? () => this.payInFrame(order) : super.getCheckoutOverrideFunc(order);
  }

  protected startGiftCard(): void {
    this.requirePin(this.billingScheme.fields.some(({ name, isMandatory }) => name === 'pin' && isMandatory));
    const pinRule = this.paymentForm!.controls.cardNumber!.valueChanges.pipe(
      distinctUntilChanged(),
      debounceTime(500),
      filter((number) => !!number),
      switchMap((number) =>
        from(this.ordering.binValidation(number!, this.billingScheme.id)).pipe(catchError(() => EMPTY)),
      ),
    );
    this.follow(pinRule, (isRequired) => this.requirePin(isRequired));
  }

  protected async checkGiftCard(): Promise<true> {
    const form = this.paymentForm!;
    this.forms.dirtyForm(form, false);
    if (form.invalid) throw new Error(CHECK_FIELDS);
    if (this.isEnteredTwice()) return this.refuse('exists');
    await this.passCaptcha();
    const answer = await this.askBalance().catch(() => this.refuse('lookup'));
    if (!answer.success) return this.refuse('invalid');
    if (answer.balance <= 0) return this.refuse('balance');
    this.giftCardData = answer;
    this.isSubmitted = true;
    this.calculatePayments();
    return true;
  }

  /** One question for one entry, whoever needs the answer: a card is locked after a few wrong PINs. */
  protected askBalance(): Promise<GiftCardBalance> {
    const { cardNumber, pin } = this.paymentForm!.getRawValue();
    const entry = JSON.stringify([cardNumber, pin]);
    if (this.lookup?.entry !== entry) {
      const answer = this.ordering.giftCardBalance(
        this.basket!,
        cardNumber ?? '',
        pin ?? '',
        this.billingScheme,
        this.authentication,
        this.captchaValue,
      );
      this.lookup = { entry, answer };
      answer.catch(() => {
        if (this.lookup?.answer === answer) this.lookup = undefined;
      });
    }
    return this.lookup.answer;
  }

  protected startCard(): void {
    if (!this.oloPay) return this.loadCardFields();
    const chosen = this.paymentForm!.controls.selected.valueChanges.pipe(first(Boolean));
    this.follow(chosen, () => void this.oloPayRef.initialize({ env: CoreEnvironment.olopayEnv }));
  }

  /** Our styles end where the hosted fields begin. */
  protected cardFieldLook(): CardFieldLook {
    return plainCardFields(screen.height);
  }

  protected async checkCard(): Promise<true> {
    const form = this.paymentForm!;
    this.isSubmitted = false;
    this.card = undefined;
    await this.ccProxyInitBusy;
    if (!this.oloPay && !this.currentPCI) throw new Error(NO_CARD_FIELDS);
    this.forms.dirtyForm(form, false);
    if (this.oloPay) this.card = await this.askOutsideForm();
    else if (this.currentPCI === CardProvider.Proxy) this.card = await this.askProxy();
    else if (form.invalid) throw new Error(CHECK_FIELDS);
    else this.card = {}; // the frame adds the card when it sends the order
    this.isSubmitted = true;
    return true;
  }

  protected cardAccount(): PaymentBillingAccount {
    if (!this.card) throw new Error(NO_CARD_FIELDS);
    return newCardAccount(this.paymentForm!, this.card);
  }

  private requirePin(isRequired: boolean): void {
    const { pin } = this.paymentForm!.controls;
    this.pin = isRequired;
    pin!.setValidators(isRequired ? Validators.required : null);
    pin!.updateValueAndValidity();
  }

  private isEnteredTwice(): boolean {
    const numberOf = (tile: PaymentTileBase) => tile.paymentForm?.value.cardNumber?.replace(/[\s-]/g, '');
    const ready = this.tilesInUse().filter((tile) => tile !== this.self && tile.kind === this.kind && tile.isSubmitted);
    return ready.some((tile) => numberOf(tile) === numberOf(this));
  }

  private refuse(reason: 'exists' | 'lookup' | 'invalid' | 'balance'): never {
    this.paymentForm!.controls.cardNumber!.setErrors({ [reason]: true });
    throw new Error(CHECK_FIELDS);
  }

  private async passCaptcha(): Promise<void> {
    const widget = this.captchaRef();
    if (!CoreEnvironment.enableGiftCardRecaptcha || !widget) return;
    this.captchaValue = await new Promise<string | null>((answer) => {
      this.answerCaptcha = answer;
      widget.execute();
    });
    if (!this.captchaValue) throw new Error(CHECK_FIELDS);
  }

  private async startProvider(): Promise<void> {
    this.currentPCI = null;
    const provider = CoreEnvironment.requirePCI ? this.getPCIProvider() : undefined;
    if (provider === CardProvider.Proxy) return this.startProxy();
    if (provider !== CardProvider.OloCheckout) throw new Error('There is no provider of card fields.');
    try {
      await this.startFrame();
    } catch (failure) {
      if (CoreEnvironment.fallbackPciCheckoutProduct !== CardProvider.Proxy) throw failure;
      this.report(failure);
      await this.startProxy();
      if (!this.frameToken) this.events.genericEvent(new GenericTrackingEvent(FRAME_FAILED));
    }
  }

  private async startProxy(): Promise<void> {
    await this.loadScript(CoreEnvironment.pciProxyJs);
    const inline = this.page!.Inline!;
    const { styles, placeholders } = this.cardFieldLook();
    const field = (name: CardField) => ({ placeholderElementId: this.placeholderId(name), inputType: 'tel' });
    const ready = new Promise<void>((done) => listenTo(inline, 'ready', () => done()));
    inline.initTokenize(CoreEnvironment.pciProxyMerchantId ?? '', {
      cardNumber: field('cardNumber'),
      cvv: field('cvv'),
    });
    await fieldsWithin(20, ready);
    for (const name of ['cardNumber', 'cvv'] as const) {
      inline.setStyle(name, styles[name]);
      inline.setPlaceholder(name, placeholders[name]);
    }
    this.currentPCI = CardProvider.Proxy;
  }

  private async startFrame(): Promise<void> {
    await this.loadScript(CoreEnvironment.oloCheckoutJs);
    this.frameToken = await this.requestFrameToken();
    const { styles, placeholders } = this.cardFieldLook();
    const elements = { cardElement: this.placeholderId('cardNumber'), cvvElement: this.placeholderId('cvv') };
    const frame = new this.page!.Olo!.CheckoutFrame(elements);
    const ready = new Promise<void>((done) => listenTo(frame, 'ready', () => done()));
    frame.initialize({
      brandAccessId: CoreEnvironment.oloCheckoutBrandAccessId,
      basketGuid: this.basket!.id,
      styles,
      cardNumber: { placeholder: placeholders.cardNumber },
      cvv: { placeholder: placeholders.cvv },
    });
    await fieldsWithin(20, ready);
    this.frame = frame;
    this.currentPCI = CardProvider.OloCheckout;
  }

  private async loadScript(address?: string): Promise<void> {
    const { loaded } = address ? await this.scripts.loadScript(address) : { loaded: false };
    if (!loaded) throw new Error('The script of the card fields did not load.');
  }

  private async requestFrameToken(): Promise<OloCheckoutPaymentToken> {
    if (!CoreEnvironment.production && this.query.get('forcedOloIframeFailure') === 'true') {
      throw new Error(FORCED_FAILURE);
    }
    return this.ordering.getOloCheckoutPaymentToken(this.basket!, this.authentication?.authtoken);
  }

  /** The proxy checks the card, keeps it and gives aliases for it. */
  private async askProxy(): Promise<Record<string, unknown>> {
    const inline = this.page!.Inline!;
    const exchange = new Promise<string>((done, fail) => {
      listenTo<CardCheck>(inline, 'validate', (check) => {
        if (!check.hasErrors) return;
        this.markCardFields(check);
        fail(new Error(CHECK_FIELDS));
      });
      listenTo<PciProxyTransaction>(inline, 'success', ({ transactionId }) => transactionId && done(transactionId));
      inline.submit();
    });
    const id = await fieldsWithin(30, exchange);
    if (this.paymentForm!.invalid) throw new Error(CHECK_FIELDS);
    const cards = await this.ordering.getTokenizedTransaction(id);
    const card = cards.find(({ transactionId }) => transactionId === id);
    if (!card) throw new Error(CHECK_FIELDS);
    return { cardnumber: card.aliasCC, cvv: card.aliasCVV };
  }

  private markCardFields({ fields }: CardCheck): void {
    for (const name of ['cardNumber', 'cvv'] as const) {
      const { valid, length } = fields[name];
      if (!valid) this.paymentForm!.controls[name]!.setErrors(length ? { invalid: true } : { required: true });
    }
  }

  private async askOutsideForm(): Promise<Record<string, unknown>> {
    if (this.paymentForm!.invalid) throw new Error(CHECK_FIELDS);
    const expiry = this.paymentForm!.value.expiration?.replace(/^(\d\d)\/?(\d\d)$/, '$1/$2') ?? null;
    const payment = await this.oloPayRef.getPaymentMethod({ cardNumber: null, ccv: null, expiry });
    if (payment.object !== 'payment_method') throw new Error(CHECK_FIELDS);
    return oloPayCard(payment);
  }

  private async payInFrame(order: SubmitPayment): Promise<Order> {
    const frame = this.frame!;
    if (!this.frameToken!.isValid) this.frameToken = await this.requestFrameToken();
    const answer = new Promise<Order>((done, fail) => {
      listenTo<object>(frame, 'success', (record) => done(new Order(record)));
      listenTo<FrameError | FrameError[]>(frame, 'error', (errors) => {
        const [{ code, description }] = [errors].flat();
        fail({ code, error: description, validationMessage: description });
      });
      frame.submit({ id: this.basket!.id, ...order, accessToken: this.frameToken!.accesstoken });
    });
    // Whether there is an order then is as unknown as after a lost connection.
    return within(60 * SECOND, answer);
  }

  /** The words alone: what else comes from a card's fields is not for a log. */
  private report(failure: unknown): void {
    if (CoreEnvironment.production) return;
    this.logger.error('The fields of the card could not begin', orderingFailure(failure).message);
  }
}
