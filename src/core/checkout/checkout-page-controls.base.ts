import { Directive, inject, signal } from '@angular/core';
import { tellGuest } from '../facade/alerts';
import { SharedComponentService } from '../handoff/shared-component.service';
import { BasketProduct } from '../models/basket-product.model';
import { Category } from '../models/category.model';
import { Fee } from '../models/charge.model';
import { menuProductOf } from '../models/menu-lookups';
import { hasMetadata } from '../models/menu-metadata';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import { CheckoutPageFrameBase, DispatchForm } from './checkout-page-frame.base';
import { PaymentContainer, PaymentType } from './payment-container.model';

/** Second layer: small things that the screen of a brand may show or offer; each brand takes some of them. */
@Directive()
export abstract class CheckoutPageControlsBase extends CheckoutPageFrameBase {
  protected readonly sharedComponents = inject(SharedComponentService);

  readonly contactlessDelivery = signal(false);
  readonly showFeesDropdown = signal(false);
  readonly loading = signal(false);

  getMenuProduct(line: BasketProduct): Product | undefined {
    return menuProductOf(line, this.selectedMenu());
  }

  getCategoryByMeta(key: string, value: string): Category | undefined {
    return this.selectedMenu()?.categories.find((category) => hasMetadata(category, key, value));
  }

  async showTimeModeSelection(): Promise<void> {
    // Closed without a choice, all stays as it was.
    await this.sharedComponents.showTimeModeSelection().catch(() => undefined);
  }

  setLoading(isLoading: boolean): void {
    this.loading.set(isLoading);
  }

  // For the templates of brands.

  /** In a word, where the menu's label gives the range of minutes: that range stands in `waitTimeLabel`. */
  getTimeLabel(): string {
    const basket = this.basket();
    if (basket?.inLaterMode() && !basket.timewanted) return '---';
    if (basket?.inASAPMode() && CoreEnvironment.showTimeReadyRange) return 'ASAP';
    return this.waitTimeLabel()?.[1] ?? '';
  }

  hasSavedCC(): boolean {
    return !!this.authentication() && this.tiles().some(({ savedCreditCardForm }) => savedCreditCardForm);
  }

  /** Opens the fields for a new card, or shows what they still need. */
  toggleNewCCForm(): void {
    const tile = this.tiles().find(({ creditCardForm }) => creditCardForm);
    if (tile?.isSelected) tile.creditCardForm?.markAsDirty();
    else tile?.select();
  }

  isApplePaymentContainer({ type, billingScheme }: PaymentContainer): boolean {
    return type === PaymentType.External && billingScheme.name === 'Apple Pay';
  }

  applePayExists(): boolean {
    return this.tiles().some(({ applePayForm }) => applePayForm);
  }

  triggerApplePay(): void {
    this.tiles()
      .find(({ applePayForm }) => applePayForm)
      ?.triggerSubmitEvent();
  }

  displayServiceFeeModal(fee?: Fee | null): void {
    const title = fee?.description ?? this.text('Common.Labels.Information');
    const text = fee ? fee.note : this.text('Common.Labels.maintenance_fee_message');
    void tellGuest(this.actions, { title, text, button: 'Got It', ionAlert: true });
  }

  isMaxCharacterLimit(control: keyof DispatchForm['controls'], limit: number): boolean {
    return this.dispatchForm()?.controls[control].value.length === limit;
  }

  /** Words of the guest's own stay. */
  toggleContactlessDelivery(): void {
    this.contactlessDelivery.update((isOn) => !isOn);
    const instructions = this.dispatchForm()?.controls.specialInstructions;
    if (!this.contactlessDelivery()) instructions?.setValue('');
    else if (!instructions?.value) {
      instructions?.setValue(this.text('Common.Labels.delivery_contactless_message'));
    }
  }

  toggleFeesDropdown(): void {
    this.showFeesDropdown.update((isOpen) => !isOpen);
  }

  /** To pay as somebody else. */
  async handleLogout(): Promise<void> {
    this.actions.setRedirect('/account/login');
    await this.actions.userLoggedOut();
    await this.router.navigateByUrl('/account/login');
  }
}
