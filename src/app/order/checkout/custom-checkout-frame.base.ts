import { Directive, computed, inject, signal } from '@angular/core';
import { Validators } from '@angular/forms';
import { BehaviorSubject, EMPTY, catchError, debounceTime, distinctUntilChanged, from, map, switchMap } from 'rxjs';
import { ContactRules } from '../../../core/checkout/checkout-page-frame.base';
import { CheckoutPageBase } from '../../../core/checkout/checkout-page.base';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { tellGuest } from '../../../core/facade/alerts';
import type { ModeSelectionStep } from '../../../core/handoff/mode-selection.base';
import { Modals } from '../../../core/shell/modals';
import { RemoteConfigService } from '../../../core/shell/remote-config.service';
import {
  EMAIL_PATTERN,
  emailDomainValidator,
  invalidCharValidator,
  strictInvalidCharValidator,
} from '../../../core/util/form.validators';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { CompanyPages } from '../../settings/company-pages';
import { Environment } from '../../settings/environment';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { appliedRewardCost } from '../cost-summary/applied-reward-cost';

/** First layer of the brand's checkout: its rules for the forms, the member's rewards, and what an open balance leads to. */
@Directive()
export abstract class CustomCheckoutFrameBase extends CheckoutPageBase {
  override readonly environment = Environment;

  protected readonly orderFlow = inject(OrderFlowService);
  protected readonly wording = inject(ErrorWordingService);
  private readonly remoteConfig = inject(RemoteConfigService);
  private readonly rewards = inject(PunchhHelperService);
  private readonly modals = new Modals();

  /** As it was when the last change had settled. */
  readonly remainingBalance = signal<number | undefined>(undefined);
  /** What the applied reward cost, such as "-150"; empty for an offer. */
  readonly appliedRewardStarCost = signal('');
  readonly inStoreLoyaltyEnabled = signal(false);
  /** A guest could earn something with this order. */
  readonly storeInLoyalty = computed(
    () => !this.authentication() && this.rewards.isStoreOfGuestEligibleForRewardsProgram(),
  );
  private readonly remainBalance$ = new BehaviorSubject<number | undefined>(undefined);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.setInStoreLoyalty();
    if (this.state().authentication) void this.orderFlow.checkRewardValidity();
    this.followReward();
    this.handleBalanceModal();
  }

  async setInStoreLoyalty(): Promise<void> {
    this.inStoreLoyaltyEnabled.set(await this.remoteConfig.isInStoreLoyaltyEnabled());
  }

  /** Lets the guest choose another time, and then looks whether that one holds. */
  async showTimeModeSelectionModal(mode: ModeSelectionStep, message: string): Promise<void> {
    await this.sharedComponents.showTimeModeSelection(mode, false, message).catch(() => undefined);
    if (this.isHere) await this.runBasketValidation();
  }

  override addedMethod(tile: PaymentMethodBase): void {
    super.addedMethod(tile);
    this.paymentsCalculated();
  }

  override selectedMethod(tile: PaymentMethodBase): void {
    if (this.error()?.includes('credit card has expired')) this.error.set(null);
    super.selectedMethod(tile);
    this.paymentsCalculated();
  }

  override deletedMethod(tile: PaymentMethodBase): void {
    super.deletedMethod(tile);
    this.paymentsCalculated();
  }

  paymentsCalculated(): void {
    this.remainBalance$.next(this.getRemainingBalance());
  }

  termsLink(): void {
    this.launchBrowser(CompanyPages.terms);
  }

  launchBrowser(address: string): void {
    this.nativeShell.launchBrowser(address);
  }

  protected override wordFailure(failure: unknown): string {
    const { num, message } = orderingFailure(failure);
    return this.wording.getErrorMessage(num, message) || message;
  }

  protected override onValidationError(refusal: unknown): void {
    const { num, message } = orderingFailure(refusal);
    const hasBasket = !!this.state().basket;
    if (num === 206) return void this.showTimeModeSelectionModal('time', message);
    if (hasBasket && num !== 218) return super.onValidationError(refusal);
    // Of a basket that was sent already the guest has just been told.
    if (num !== 209) void tellGuest(this.actions, { text: this.wordFailure(refusal), button: 'Okay' });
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

  private followReward(): void {
    const costs = this.selectors.basket.pipe(
      map((basket) => basket?.appliedrewards?.[0]),
      distinctUntilChanged((one, other) => one?.getReference() === other?.getReference()),
      switchMap((reward) => from(appliedRewardCost(this.actions, reward)).pipe(catchError(() => EMPTY))),
    );
    this.visit.follow(costs, (cost) => this.appliedRewardStarCost.set(cost));
  }

  /** Asks for another payment when the chosen ones don't suffice. */
  private handleBalanceModal(): void {
    const settled = this.remainBalance$.pipe(distinctUntilChanged(), debounceTime(500));
    this.visit.follow(settled, (balance) => {
      this.remainingBalance.set(balance);
      if ((balance ?? 0) > 0 && this.tiles().some(isPaying)) void this.askForPayment(balance!);
    });
  }

  private async askForPayment(remainingBalance: number): Promise<void> {
    const dialog = () => import('./payment-needed-modal.component').then((file) => file.PaymentNeededModalComponent);
    await this.modals.ask(dialog, {
      label: 'Additional payment needed',
      props: { remainingBalance },
      cssClass: 'dialog add-payment-modal',
    });
  }
}

/** A gift card whose number is still being typed pays nothing yet, and its owner must not be interrupted. */
function isPaying({ isSelected, kind, isSubmitted }: PaymentMethodBase): boolean {
  return isSelected && (kind !== 'newGiftCard' || isSubmitted);
}
