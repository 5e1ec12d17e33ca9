import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, afterNextRender, afterRenderEffect, computed, inject, viewChild } from '@angular/core';
import { ReactiveFormsModule, Validators } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { WalletContact } from '../../../core/checkout/apple-pay';
import { ContactRules } from '../../../core/checkout/checkout-page-frame.base';
import type { RefusalNotice } from '../../../core/checkout/checkout-page-controls.base';
import { CheckoutPageBase } from '../../../core/checkout/checkout-page.base';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { tellGuest } from '../../../core/facade/alerts';
import type { OrderOutcome } from '../../../core/facade/orders-under-way.service';
import type { ModeSelectionStep } from '../../../core/handoff/mode-selection.base';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CheckoutConversionEvent } from '../../../core/state/event.models';
import { LocalAppStateActions } from '../../../core/state/local-app-state-actions.service';
import { storeText } from '../../../core/util/browser-storage';
import { DigitsDirective } from '../../../core/util/digits.directive';
import {
  EMAIL_PATTERN,
  emailDomainValidator,
  invalidCharValidator,
  strictInvalidCharValidator,
} from '../../../core/util/form.validators';
import { RefusalNumber, orderingFailure } from '../../../core/util/ordering-failure';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { CompanyPages } from '../../settings/company-pages';
import { Environment } from '../../settings/environment';
import { FieldComponent } from '../../shared/field.component';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { restOfPage } from '../../shared/rest-of-page';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { OrderHandoffComponent } from '../order-handoff.component';
import { OrderTotalComponent } from '../order-total.component';
import { CheckoutBalance } from './checkout-balance';
import { CheckoutConfirmation } from './checkout-confirmation';
import { CheckoutReports } from './checkout-reports';
import { CheckoutRewards } from './checkout-rewards';
import { contactFields } from './contact-fields.data';
import { CustomPaymentMethodComponent } from './custom-payment-method.component';

const TRACE = 'user_initiated: Place order button on checkout page';
const NO_SPLIT =
  'Split payments are currently unavailable. To proceed, please use a Gift Card that covers the full amount of your order, ' +
  'or switch to a Credit/Debit Card.';

/** The last page before the order: contact data, payment, and total. */
@Component({
  selector: 'app-custom-checkout',
  templateUrl: './custom-checkout.component.html',
  styleUrls: ['../order-side.css', './custom-checkout.component.css'],
  imports: [
    BusyDirective,
    CostSummaryComponent,
    CustomBasketCardComponent,
    CustomFooterComponent,
    CustomLoyaltySignupCardComponent,
    CustomPaymentMethodComponent,
    DigitsDirective,
    FieldComponent,
    IonContent,
    NgTemplateOutlet,
    OrderHandoffComponent,
    OrderTotalComponent,
    ReactiveFormsModule,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomCheckoutComponent extends CheckoutPageBase {
  override readonly environment = Environment;
  readonly balance = new CheckoutBalance(this);
  readonly rewards = new CheckoutRewards(this);
  private readonly reports = new CheckoutReports();
  private readonly confirmation = new CheckoutConfirmation();

  protected readonly hasRest = restOfPage();
  protected readonly fields = contactFields(this.text);
  /** The message if the e-mail address breaks only the rule `pattern`. */
  protected readonly invalidEmail = { pattern: this.text('Error.email.email_invalid') };
  private readonly wording = inject(ErrorWordingService);
  private readonly traces = inject(PerformanceTraces);
  private readonly localActions = inject(LocalAppStateActions);
  private readonly orderButton = viewChild<ElementRef<HTMLElement>>('place');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly orderTime = computed(() => {
    const basket = this.basket();
    return basket?.inASAPMode() ? 'ASAP' : basket?.getTimeWanted().format('h:mm a, dddd, MMM Do');
  });
  protected readonly problem = computed(() => this.validateError() && this.wordFailure(this.validateError()));

  /** Beside the button: why the order isn't visible yet, or what to know before the next tap. */
  protected readonly news = computed(() => this.confirmation.delay() ?? this.notice());

  /** Whether an overlay covers the page. Not while `news` explains why the confirmation isn't visible yet. */
  protected readonly isCovered = computed(() => this.isWaiting() && !this.confirmation.delay());

  constructor() {
    super();
    // A new message may be below the visible part of the page.
    afterRenderEffect(() => this.news() && this.orderButton()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  /** In the phone app, the page's own bar replaces the header. */
  override ionViewWillEnter(): void {
    if (this.environment.isMobileApp) this.localActions.setNavBarState(false);
    super.ionViewWillEnter();
    this.rewards.enter();
    this.balance.handleBalanceModal(this.visit);
  }

  override ionViewWillLeave(): void {
    if (this.environment.isMobileApp) this.localActions.setNavBarState(true);
    super.ionViewWillLeave();
  }

  /** If the form isn't complete, shows what is missing. */
  override async checkoutSubmit(): Promise<void> {
    if (this.submitted()) return;
    if (this.canPlaceOrder() || this.isOutdated()) await super.checkoutSubmit();
    else this.showFormErrors();
  }

  override showFormErrors(): void {
    super.showFormErrors();
    this.focusNext('[aria-invalid="true"]');
  }

  /** Also focuses the first field of the new tile. */
  override async addPaymentMethod(type: string, name?: string): Promise<void> {
    const before = this.paymentContainers.length;
    await super.addPaymentMethod(type, name);
    if (this.paymentContainers.length > before) this.focusNext('app-custom-payment-method:last-of-type input');
  }

  override addedMethod(tile: PaymentMethodBase): void {
    super.addedMethod(tile);
    this.balance.paymentsCalculated();
  }

  override selectedMethod(tile: PaymentMethodBase): void {
    if (this.error()?.includes('credit card has expired')) this.error.set(null);
    super.selectedMethod(tile);
    this.balance.paymentsCalculated();
  }

  override deletedMethod(tile: PaymentMethodBase): void {
    super.deletedMethod(tile);
    this.balance.paymentsCalculated();
    this.focusNext('.add');
  }

  override registerEvents(purchase: CheckoutConversionEvent): void {
    this.reports.tellPayment(purchase);
    this.events.checkout(purchase);
    this.trackSavedPayment(purchase);
    this.reports.tellPurchase(purchase);
  }

  /** Lets the guest choose another time, then checks the basket again. */
  async showTimeModeSelectionModal(mode: ModeSelectionStep, message: string): Promise<void> {
    await this.sharedComponents.showTimeModeSelection(mode, false, message).catch(() => undefined);
    if (!this.visit.isOver()) await this.runBasketValidation();
  }

  isPatternError(errors: Record<string, unknown> | null): boolean {
    return Object.keys(errors ?? {}).join() === 'pattern';
  }

  termsLink(): void {
    this.launchBrowser(CompanyPages.terms);
  }

  launchBrowser(address: string): void {
    this.nativeShell.launchBrowser(address);
  }

  protected canPlaceOrder(): boolean {
    const isKnown = !this.authentication() || !!this.contactDetails();
    return !this.submitted() && !this.validateError() && isKnown && this.canCheckout(this.isWalletChosen());
  }

  /** Returns what the guest must still do before placing the order, or `null`. */
  protected whatIsMissing(): string | null {
    if (!this.loaded() || this.submitted()) return null;
    if (!this.isWalletChosen() && this.checkoutForm()?.invalid) return 'Please fill in your contact information.';
    if (this.dispatchForm()?.invalid) return 'Please shorten the instructions for your driver.';
    return (this.getRemainingBalance() ?? 0) > 0 ? 'Please choose how to pay.' : null;
  }

  protected override submit(payment: unknown, contact?: WalletContact | null, tile?: PaymentMethodBase) {
    if (Environment.isMobileApp) this.prepareArrival();
    return this.traces.time(TRACE, this.submitWithRewards(payment, contact, tile));
  }

  protected override fetchConfirmation(): Promise<unknown> {
    return this.confirmation.fetch();
  }

  protected override openConfirmation(): Promise<unknown> {
    return this.confirmation.open();
  }

  /**
   * A refused card has the number 203 or 205, or 200 with certain words. It needs only its text, which
   * `ErrorWordingService` has.
   */
  protected override describeRefusal(failure: unknown): RefusalNotice {
    const { num, message } = orderingFailure(failure);
    const text = this.wordFailure(failure);
    const alert = { title: "Uh Oh, Something's Wrong", button: 'Okay' };
    if (num === RefusalNumber.NoSuchTime) return { text, timeRefusal: message };
    if (message.startsWith('A valid phone number is required')) {
      return { text, elementId: 'phone', alert: { ...alert, text: message } };
    }
    const isAboutSplit = message === 'Unable to create order' && this.sentAccounts > 1;
    return isAboutSplit ? { text, alert: { ...alert, text: NO_SPLIT } } : { text };
  }

  protected override onValidationError(refusal: unknown): void {
    const { num, message } = orderingFailure(refusal);
    const hasBasket = !!this.state().basket;
    if (num === RefusalNumber.NoSuchTime) return void this.showTimeModeSelectionModal('time', message);
    if (hasBasket && num !== RefusalNumber.Closed) return super.onValidationError(refusal);
    // If the basket was already sent, the guest has just seen an alert.
    const isTold = num === RefusalNumber.AlreadySent;
    if (!isTold) void tellGuest(this.actions, { text: this.wordFailure(refusal), button: 'Okay' });
    void this.router.navigateByUrl('/', { replaceUrl: true });
  }

  protected override contactRules(): ContactRules {
    const name = [Validators.required, invalidCharValidator(), Validators.maxLength(30)];
    const email = [
      Validators.required,
      strictInvalidCharValidator(),
      emailDomainValidator(),
      Validators.pattern(EMAIL_PATTERN),
      Validators.maxLength(60),
    ];
    return { firstName: name, lastName: name, email };
  }

  protected override instructionRules() {
    return [];
  }

  private wordFailure(failure: unknown): string {
    const { num, message } = orderingFailure(failure);
    // The reward may have been used in the restaurant, so a retry wouldn't help.
    if (this.state().basket?.appliedrewards?.length && this.wording.isAboutOffer(failure)) {
      return "Your reward can't be used for this order as it stands. Remove it in your bag, or add the items that it needs.";
    }
    return this.wording.getErrorMessage(num, message) || message;
  }

  /** Removes rewards that the member can no longer use. Then stops these checks while the order is under way. */
  private async submitWithRewards(...submission: Parameters<CheckoutPageBase['submit']>): Promise<OrderOutcome> {
    const hasChanged = await this.visit.until(this.rewards.checkReward());
    if (hasChanged) return { kind: 'changed' };
    this.rewards.stopChecks();
    let isOpen = true;
    try {
      const outcome = await super.submit(...submission);
      isOpen = outcome.kind === 'refused' || outcome.kind === 'changed';
      return outcome;
    } finally {
      if (isOpen) void this.rewards.checkReward();
    }
  }

  /** Prepares the shared trip to the restaurant, which needs the guest's location and the restaurant's `extref`. */
  private prepareArrival(): void {
    this.nativeShell.requestLocationPermission().catch(() => undefined);
    storeText(localStorage, 'extref', String(this.selectedLocation()?.extref));
  }

  /** Waits for the next render, which may create the element. */
  private focusNext(selector: string): void {
    afterNextRender(() => this.element.querySelector<HTMLElement>(selector)?.focus(), { injector: this.injector });
  }

  /** Whether a guest who isn't signed in pays with a wallet, which provides their contact data. */
  private isWalletChosen(): boolean {
    return !this.authentication() && this.tiles().some((tile) => tile.isApplePay() && tile.isSelected);
  }
}
