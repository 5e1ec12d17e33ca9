import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, afterNextRender, afterRenderEffect, computed, inject, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { LocalAppStateActions } from '../../../core/state/local-app-state-actions.service';
import { DigitsDirective } from '../../../core/util/digits.directive';
import { FieldComponent } from '../../shared/field.component';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { OrderPlaceComponent } from '../order-place.component';
import { contactFields } from './contact-fields.data';
import { CustomCheckoutSubmissionBase } from './custom-checkout-submission.base';
import { CustomPaymentMethodComponent } from './custom-payment-method.component';

/** Who orders, how it is paid, and what it comes to: the last step before the kitchen. */
@Component({
  selector: 'app-custom-checkout',
  templateUrl: './custom-checkout.component.html',
  styleUrl: './custom-checkout.component.css',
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
    OrderPlaceComponent,
    ReactiveFormsModule,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomCheckoutComponent extends CustomCheckoutSubmissionBase {
  protected readonly fields = contactFields(this.text);
  /** Of two messages about one address the more exact one is enough. */
  protected readonly invalidEmail = { pattern: this.text('Error.email.email_invalid') };
  private readonly shell = inject(LocalAppStateActions);
  private readonly place = viewChild<ElementRef<HTMLElement>>('place');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly orderTime = computed(() => {
    const basket = this.basket();
    return basket?.inASAPMode() ? 'ASAP' : basket?.getTimeWanted().format('h:mm a, dddd, MMM Do');
  });
  protected readonly problem = computed(() => this.validateError() && this.wordFailure(this.validateError()));

  constructor() {
    super();
    // A notice moves the buttons below it, maybe out of sight.
    afterRenderEffect(() => this.notice() && this.place()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  /** On a phone this page's own bar takes the place of the header. */
  override ionViewWillEnter(): void {
    if (this.environment.isMobileApp) this.shell.setNavBarState(false);
    super.ionViewWillEnter();
  }

  override ionViewWillLeave(): void {
    if (this.environment.isMobileApp) this.shell.setNavBarState(true);
    super.ionViewWillLeave();
  }

  /** A press that comes too early shows what is still missing. */
  override async checkoutSubmit(): Promise<void> {
    if (this.submitted()) return;
    if (this.canPlaceOrder() || this.isOutdated()) await super.checkoutSubmit();
    else this.showFormErrors();
  }

  override showFormErrors(): void {
    super.showFormErrors();
    this.focusNext('[aria-invalid="true"]');
  }

  /** The fields of a new card push the button down, maybe out of sight. */
  override async addPaymentMethod(type: string, name?: string): Promise<void> {
    const before = this.paymentContainers.length;
    await super.addPaymentMethod(type, name);
    if (this.paymentContainers.length > before) this.focusNext('app-custom-payment-method:last-of-type input');
  }

  override deletedMethod(tile: PaymentMethodBase): void {
    super.deletedMethod(tile);
    this.focusNext('.add');
  }

  protected canPlaceOrder(): boolean {
    const isKnown = !this.authentication() || !!this.contactDetails();
    return !this.submitted() && isKnown && this.canCheckout(this.isWalletChosen());
  }

  /** Why Place Order rests, if the guest can do something about it. */
  protected whatIsMissing(): string | null {
    if (!this.loaded() || this.submitted()) return null;
    if (!this.isWalletChosen() && this.checkoutForm()?.invalid) return 'Please fill in your contact information.';
    if (this.dispatchForm()?.invalid) return 'Please shorten the instructions for your driver.';
    return (this.getRemainingBalance() ?? 0) > 0 ? 'Please choose how to pay.' : null;
  }

  isPatternError(errors: Record<string, unknown> | null): boolean {
    return Object.keys(errors ?? {}).join() === 'pattern';
  }

  /** The element may only come with the next drawing of the page. */
  private focusNext(selector: string): void {
    afterNextRender(() => this.element.querySelector<HTMLElement>(selector)?.focus(), { injector: this.injector });
  }

  /** A guest's wallet knows its owner. */
  private isWalletChosen(): boolean {
    return !this.authentication() && this.tiles().some((tile) => tile.isApplePay() && tile.isSelected);
  }
}
