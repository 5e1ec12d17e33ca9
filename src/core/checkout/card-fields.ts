/*
 * Runs the entry of a new card in a payment tile, from loading the fields to the card's part of
 * the order. `start` sets up the form, then leaves the card either to the payment SDK or to hosted
 * fields that `repeat` loads. The loading promise is kept in the tile's `ccProxyInitBusy`, and
 * `currentPCI` stays null until a provider's fields are ready; `check` relies on both. A
 * successful `check` must come before `account`, which reads its result. If the frame hosts the
 * fields, `payInFrame` also sends the order.
 */
import { DOCUMENT } from '@angular/common';
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { first } from 'rxjs';
import { Order } from '../models/order.model';
import { OloCheckoutPaymentToken } from '../models/payment-token.model';
import { PaymentBillingAccount, SubmitPayment } from '../models/submit-payment.model';
import { CoreEnvironment } from '../settings/core-environment';
import { FormService } from '../shell/form.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { GenericTrackingEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';
import { TemplateService } from '../util/template.service';
import { SECOND, within } from '../util/within';
import {
  CardCheck,
  CardField,
  CardProvider,
  CardScripts,
  CheckoutFrame,
  listenTo,
  PciProxyTransaction,
} from './card-provider';
import { newCardAccount, oloPayCard } from './payment-accounts';
import { CHECK_FIELDS } from './payment-forms';
import type { PaymentMethodBase } from './payment-method.base';
import { PaymentSdk, PaymentSdkBase } from './payment-sdk.base';

/** How long to wait for the provider's script, and then for its fields. */
const FOR_PROVIDER = 20 * SECOND;
const NO_CARD_FIELDS = 'Card entry could not be loaded. Please try again, or choose another way to pay.';
const NO_RESPONSE = new Error('Your card could not be checked. Please try again.');
const FRAME_FAILED = { event: 'event', category: 'Checkout', action: 'OLO-Fail', label: 'Failsafe' };
const FORCED_FAILURE =
  'PCI forcedOloIframeFailure... this is a dummy test error for QA purposes. The forcedOloIframeFailure flag will be ' +
  'ignored in production and this message will not be rendered.';

interface FrameError {
  code?: number | string;
  description: string;
}

/** The fields of a new card. A provider hosts those for number and security code, so that the app never gets them. */
export class CardFields {
  private readonly forms = inject(FormService);
  private readonly scripts = inject(TemplateService);
  private readonly sdk: PaymentSdk = inject(PaymentSdkBase);
  private readonly events = inject(EventStateActions);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  /**
   * The providers' scripts add their globals to this window, so `Inline` and `Olo` can be used
   * only after `loadScript` has succeeded.
   */
  private readonly page = inject(DOCUMENT).defaultView as CardScripts | null;
  private readonly logger = new Logger('CardFields');

  hasFailed = false;
  private frame?: CheckoutFrame;
  /**
   * Set before the frame is created. While it is undefined, no request for a token has succeeded
   * yet.
   */
  private frameToken?: OloCheckoutPaymentToken;
  /** The fields of the order that represent the card; `undefined` until the card is checked. */
  private card?: Record<string, unknown>;

  /**
   * The `inject` calls above need an injection context, so create this object inside one.
   */
  constructor(private readonly tile: PaymentMethodBase) {}

  /**
   * With `oloPay`, no hosted fields are loaded. The SDK is initialized the first time `selected`
   * becomes true, and later changes are ignored.
   */
  start(): void {
    const form = this.tile.createCreditCardForm();
    this.tile.useForm(form);
    if (!this.tile.oloPay) return this.repeat();
    const chosen = form.controls.selected.valueChanges.pipe(first(Boolean));
    this.tile.follow(chosen, () => void this.sdk.initialize({ env: CoreEnvironment.olopayEnv }));
  }

  /** Loads the hosted fields, also after a failure. */
  repeat(): void {
    this.hasFailed = false;
    // The `catch` lets the promise resolve after a failure, too. `check` then finds `currentPCI`
    // still null and throws the message for the guest.
    this.tile.ccProxyInitBusy = this.startProvider().catch((failure) => {
      this.report(failure);
      this.hasFailed = true;
    });
  }

  /** Returns the id of the element that contains a hosted field. */
  placeholderId(field: CardField): string {
    return `${field}Placeholder_${this.tile.id}`;
  }

  /**
   * The query parameter goes before the restaurant's setting, and an empty one counts as absent.
   * An unknown value leads straight to the environment's product: with "FOO" in the query, a
   * restaurant's "PCI_PROXY" is not considered.
   */
  getProvider(): string | undefined {
    const { activePciCheckoutProduct, oloCheckoutJs, pciProxyJs } = CoreEnvironment;
    const restaurant = this.tile.state().selectedLocation;
    const wish = this.query.get('pci_payment_override') || restaurant?.gorvel?.primary_pci_provider;
    const isKnown = wish === CardProvider.Proxy || wish === CardProvider.OloCheckout;
    const provider = isKnown ? wish : activePciCheckoutProduct;
    // A deployment may have only one of the two providers.
    if (provider === CardProvider.OloCheckout && !oloCheckoutJs) return CardProvider.Proxy;
    // If neither script has an address, the result can still be the proxy. `loadScript` then
    // throws.
    return provider === CardProvider.Proxy && !pciProxyJs && oloCheckoutJs ? CardProvider.OloCheckout : provider;
  }

  /** Checks the fields, and prepares the card's part of the order. Throws if that fails. */
  async check(): Promise<void> {
    const { tile } = this;
    const form = tile.paymentForm!;
    // Forget the previous result first, so that a failed check can't leave an old card for
    // `account`.
    tile.isSubmitted = false;
    this.card = undefined;
    // The guest may submit while the fields are still loading.
    await tile.ccProxyInitBusy;
    if (!tile.oloPay && !tile.currentPCI) throw new Error(NO_CARD_FIELDS);
    this.forms.dirtyForm(form, false);
    // The SDK and proxy branches check the form themselves, each at its own moment. Only the
    // frame's branch needs the check here.
    if (tile.oloPay) this.card = await this.askSdk();
    else if (tile.currentPCI === CardProvider.Proxy) this.card = await this.askProxy();
    else if (form.invalid) throw new Error(CHECK_FIELDS);
    else this.card = {}; // the frame adds the card when it sends the order
    tile.isSubmitted = true;
  }

  /**
   * Needs a successful `check`. The empty record of the frame's branch passes too, because only
   * `undefined` means unchecked.
   */
  account(): PaymentBillingAccount {
    if (!this.card) throw new Error(NO_CARD_FIELDS);
    return newCardAccount(this.tile.paymentForm!, this.card);
  }

  /** Sends the order through the frame, which adds the card. */
  async payInFrame(order: SubmitPayment): Promise<Order> {
    // Both assertions hold once `currentPCI` names the frame, because `startFrame` sets the token
    // and the frame before it.
    const frame = this.frame!;
    if (!this.frameToken!.isValid) this.frameToken = await this.requestFrameToken();
    const answer = new Promise<Order>((done, fail) => {
      // Listen before submitting. `listenTo` replaces the actions of an earlier attempt, so the
      // answer settles this promise.
      listenTo<object>(frame, 'success', (record) => done(new Order(record)));
      listenTo<FrameError | FrameError[]>(frame, 'error', (errors) => {
        // The frame reports one error or a list. Both become a list here, and the guest sees the
        // first: of "A" and "B", only "A".
        const [{ code, description }] = [errors].flat();
        fail({ code, error: description, validationMessage: description });
      });
      frame.submit({ id: this.tile.basket!.id, ...order, accessToken: this.frameToken!.accesstoken });
    });
    // A timeout counts as a lost connection, because the order may exist.
    return within(60 * SECOND, answer);
  }

  /**
   * Rejects if no provider can start; `repeat` turns that into `hasFailed`.
   */
  private async startProvider(): Promise<void> {
    this.tile.currentPCI = null;
    // Providers find the placeholders by their ids, so the elements must be on the page first.
    await this.tile.fieldsRendered();
    const provider = CoreEnvironment.requirePCI ? this.getProvider() : undefined;
    if (provider === CardProvider.Proxy) return this.startProxy();
    if (provider !== CardProvider.OloCheckout) throw new Error('There is no provider of card fields.');
    try {
      await this.startFrame();
    } catch (failure) {
      // Without the proxy as the configured fallback, the frame's failure is final.
      if (CoreEnvironment.fallbackPciCheckoutProduct !== CardProvider.Proxy) throw failure;
      this.report(failure);
      await this.startProxy();
      // Reached only if the proxy has started. The event is left out if a token was obtained, for
      // example when the frame merely wasn't ready in time.
      if (!this.frameToken) this.events.genericEvent(new GenericTrackingEvent(FRAME_FAILED));
    }
  }

  private async startProxy(): Promise<void> {
    await this.loadScript(CoreEnvironment.pciProxyJs);
    const inline = this.page!.Inline!;
    const { styles, placeholders } = this.tile.cardFieldLook();
    // The type "tel" brings up a numeric keypad on phones.
    const field = (name: CardField) => ({ placeholderElementId: this.placeholderId(name), inputType: 'tel' });
    // Create this promise before `initTokenize`, or an early event could be missed.
    const ready = new Promise<void>((done) => listenTo(inline, 'ready', () => done()));
    const fields = { cardNumber: field('cardNumber'), cvv: field('cvv') };
    inline.initTokenize(CoreEnvironment.pciProxyMerchantId ?? '', fields);
    // This wait starts after the script has loaded, so both together can take 40 seconds.
    await within(FOR_PROVIDER, ready, NO_RESPONSE);
    for (const name of ['cardNumber', 'cvv'] as const) {
      inline.setStyle(name, styles[name]);
      inline.setPlaceholder(name, placeholders[name]);
    }
    // Set last, because `check` takes this value as proof that the fields can be used.
    this.tile.currentPCI = CardProvider.Proxy;
  }

  private async startFrame(): Promise<void> {
    await this.loadScript(CoreEnvironment.oloCheckoutJs);
    // A failed request ends the start here, before any frame exists.
    this.frameToken = await this.requestFrameToken();
    const { styles, placeholders } = this.tile.cardFieldLook();
    const elements = { cardElement: this.placeholderId('cardNumber'), cvvElement: this.placeholderId('cvv') };
    const frame = new this.page!.Olo!.CheckoutFrame(elements);
    const ready = new Promise<void>((done) => listenTo(frame, 'ready', () => done()));
    frame.initialize({
      brandAccessId: CoreEnvironment.oloCheckoutBrandAccessId,
      basketGuid: this.tile.basket!.id,
      styles,
      cardNumber: { placeholder: placeholders.cardNumber },
      cvv: { placeholder: placeholders.cvv },
    });
    await within(FOR_PROVIDER, ready, NO_RESPONSE);
    // Keep the frame only now, so that one that never became ready isn't used for an order.
    this.frame = frame;
    this.tile.currentPCI = CardProvider.OloCheckout;
  }

  private async loadScript(address?: string): Promise<void> {
    const giveUpAfter = FOR_PROVIDER;
    // A missing address counts as a failed load, without calling the loader.
    const { loaded } = address ? await this.scripts.loadScript(address, { giveUpAfter }) : { loaded: false };
    if (!loaded) throw new Error('The script of the card fields did not load.');
  }

  private async requestFrameToken(): Promise<OloCheckoutPaymentToken> {
    if (!CoreEnvironment.production && this.query.get('forcedOloIframeFailure') === 'true') {
      throw new Error(FORCED_FAILURE);
    }
    return this.tile.ordering.getOloCheckoutPaymentToken(this.tile.basket!, this.tile.authentication?.authtoken);
  }

  /** Lets the proxy check and store the card, then loads the aliases for it from the platform. */
  private async askProxy(): Promise<Record<string, unknown>> {
    const inline = this.page!.Inline!;
    const exchange = new Promise<string>((done, fail) => {
      // A result without errors settles nothing, because the transaction's id comes with the
      // "success" event.
      listenTo<CardCheck>(inline, 'validate', (check) => {
        if (!check.hasErrors) return;
        this.markFields(check);
        fail(new Error(CHECK_FIELDS));
      });
      // An event without an id is ignored, and the wait goes on until the timeout.
      listenTo<PciProxyTransaction>(inline, 'success', ({ transactionId }) => transactionId && done(transactionId));
      inline.submit();
    });
    const id = await within(30 * SECOND, exchange, NO_RESPONSE);
    // Checked after the proxy's answer. An earlier check would hide mistakes in the hosted fields
    // until the rest of the form was right.
    if (this.tile.paymentForm!.invalid) throw new Error(CHECK_FIELDS);
    const cards = await this.tile.ordering.getTokenizedTransaction(id);
    const card = cards.find(({ transactionId }) => transactionId === id);
    if (!card) throw new Error(CHECK_FIELDS);
    return { cardnumber: card.aliasCC, cvv: card.aliasCVV };
  }

  /**
   * The app can't see the hosted values, so the length tells the error: an invalid field of length
   * 0 is "required", one of length 7 is "invalid".
   */
  private markFields({ fields }: CardCheck): void {
    for (const name of ['cardNumber', 'cvv'] as const) {
      const { valid, length } = fields[name];
      if (!valid) this.tile.paymentForm!.controls[name]!.setErrors(length ? { invalid: true } : { required: true });
    }
  }

  private async askSdk(): Promise<Record<string, unknown>> {
    const form = this.tile.paymentForm!;
    if (form.invalid) throw new Error(CHECK_FIELDS);
    // Adds a missing slash: "1227" becomes "12/27", and "12/27" stays. Other text passes
    // unchanged, and a missing value becomes null.
    const expiry = form.value.expiration?.replace(/^(\d\d)\/?(\d\d)$/, '$1/$2') ?? null;
    // Number and code are null because this form never holds them.
    const payment = await this.sdk.getPaymentMethod({ cardNumber: null, ccv: null, expiry });
    if (payment.object !== 'payment_method') throw new Error(CHECK_FIELDS);
    return oloPayCard(payment);
  }

  /** Logs only the message, because the rest of the failure may contain card data. In production, logs nothing. */
  private report(failure: unknown): void {
    if (CoreEnvironment.production) return;
    this.logger.error('The fields of the card could not begin', orderingFailure(failure).message);
  }
}
