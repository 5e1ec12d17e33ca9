import { Component, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom } from 'rxjs';
import { CardFieldLook } from '../../../core/checkout/card-provider';
import { PaymentControls, PaymentForm } from '../../../core/checkout/payment-forms';
import { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { FormErrorComponent } from '../../../core/shell/form-error.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PricePipe } from '../../../core/util/price.pipe';
import { ZipCodeDirective } from '../../../core/util/zip-code.directive';
import { Environment } from '../../settings/environment';
import { cardIcon } from '../../shared/card-icon';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { FieldComponent } from '../../shared/field.component';
import { KeepFocusDirective } from '../../shared/keep-focus.directive';
import { cardFieldStyle } from './card-field-look';
import { ExpirationDirective, notExpired } from './expiration.directive';

/** The tile of a payment method. */
@Component({
  selector: 'app-custom-payment-method',
  templateUrl: './custom-payment-method.component.html',
  styleUrl: './custom-payment-method.component.css',
  imports: [
    BusyDirective,
    PricePipe,
    ExpirationDirective,
    FailedLoadComponent,
    FieldComponent,
    FormErrorComponent,
    KeepFocusDirective,
    ReactiveFormsModule,
    SvgIconComponent,
    TranslatePipe,
    ZipCodeDirective,
  ],
})
export class CustomPaymentMethodComponent extends PaymentMethodBase {
  /** The page's error message, for example after a refused order. */
  readonly checkoutError = input<string | null>();
  /** The amount that the selected payments don't cover, in dollars. */
  readonly remainingBalance = input<number | null>();
  /** Whether the tile also renders the fields of a card that isn't selected, and so isn't visible yet. */
  readonly rendersHidden = input(true);
  /** Emits after the total was split between the tiles. */
  readonly paymentsCalculated = output<void>();

  /** Whether the entered gift card doesn't cover the order. `true` before a check, but `false` after a wrong PIN. */
  balanceRemains = true;
  protected readonly lookingUp = signal<Promise<void> | null>(null);
  protected readonly states = Object.entries(Environment.states ?? {}).sort(([one], [other]) => (one < other ? -1 : 1));
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly renderedFields = viewChild('fields');
  private readonly renderedFields$ = toObservable(this.renderedFields);

  errorReturned(text: string): boolean {
    return !!this.checkoutError()?.includes(text);
  }

  override calculatePayments(): boolean {
    const covered = super.calculatePayments();
    if (!this.destroyRef.destroyed) this.paymentsCalculated.emit();
    return covered;
  }

  /** `preview` only checks whether the gift card covers the order, because members can save only such a card. */
  override async validateBalance(preview = false): Promise<void> {
    if (preview) return this.previewBalance();
    // Select this gift card again if another payment has replaced it. Otherwise its button would do nothing.
    if (!this.isSelected) this.select();
    const lookUp = super.validateBalance();
    this.lookingUp.set(lookUp);
    return lookUp;
  }

  protected toggle(): void {
    if (this.isSelected) this.deselect();
    else this.select();
  }

  protected isOnlyTile(): boolean {
    return this.paymentList().length === 1;
  }

  /** `null` if the tile only shows a form. */
  protected heading(): string | null {
    const { cardtype, cardsuffix } = this.billingSchemeAccount ?? {};
    switch (this.kind) {
      case 'savedGiftCard':
        return giftCardEndingIn(cardsuffix);
      case 'newGiftCard':
        return this.giftCardData && giftCardEndingIn(this.paymentForm?.value.cardNumber);
      case 'savedCard':
        return cardsuffix ? `${cardtype ?? 'Card'} (Ending in ${cardsuffix})` : cardtype || 'Saved Card';
      case 'newCard':
        if (this.isOnlyTile()) return null;
        // Allows a line break after the slash.
        return this.authentication ? 'New Credit/\u200bDebit Card' : 'Credit Card';
      case 'payInStore':
        return 'Pay In Store';
      default:
        return 'Apple Pay';
    }
  }

  protected icon(): string {
    if (this.isGiftCard()) return 'giftcard-32';
    if (this.isPayInStore()) return 'store-24';
    if (this.isApplePay()) return 'apple';
    if (this.kind === 'newCard') return 'payments-32';
    return cardIcon(this.billingSchemeAccount?.cardtype, 'email-32');
  }

  protected isWrong(name: keyof PaymentControls): boolean {
    const control = this.paymentForm?.controls[name];
    return !!control?.dirty && control.invalid;
  }

  override createCreditCardForm(): PaymentForm {
    const form = super.createCreditCardForm();
    form.controls.expiration?.addValidators(notExpired);
    return form;
  }

  override fieldsRendered(): Promise<unknown> {
    return firstValueFrom(this.renderedFields$.pipe(filter(Boolean)), { defaultValue: null });
  }

  override cardFieldLook(): CardFieldLook {
    return cardFieldStyle(this.host.querySelector('.field input')!);
  }

  private async previewBalance(): Promise<void> {
    const { cardNumber, pin } = this.paymentForm!.value;
    if (!cardNumber || !pin) return;
    try {
      const { success, balance } = await this.giftCard.askBalance();
      this.balanceRemains = success && (this.remainingBalance() ?? 0) - balance > 0;
    } catch {
      this.balanceRemains = true;
    }
  }
}

function giftCardEndingIn(number?: string | null): string {
  return `Gift Card (Ending in ${number?.trim().slice(-5) ?? ''})`;
}
