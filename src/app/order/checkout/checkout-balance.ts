import { signal } from '@angular/core';
import { BehaviorSubject, debounceTime, distinctUntilChanged } from 'rxjs';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { Modals } from '../../../core/shell/modals';
import type { PageVisit } from '../../../core/shell/page-visit';
import type { CustomCheckoutComponent } from './custom-checkout.component';

/** Asks for another payment if the selected ones don't cover the total. */
export class CheckoutBalance {
  private readonly modals = new Modals();
  /** The open amount, updated half a second after the last change. */
  readonly remainingBalance = signal<number | undefined>(undefined);
  private readonly remainBalance$ = new BehaviorSubject<number | undefined>(undefined);

  constructor(private readonly page: CustomCheckoutComponent) {}

  handleBalanceModal(visit: PageVisit): void {
    const settled = this.remainBalance$.pipe(distinctUntilChanged(), debounceTime(500));
    visit.follow(settled, (balance) => {
      this.remainingBalance.set(balance);
      const isPaid = this.page.paymentContainers.some(({ instance }) => instance && isPaying(instance));
      if ((balance ?? 0) > 0 && isPaid) void this.askForPayment(balance!);
    });
  }

  /** Updates the open amount after a change of the payments or the total. */
  paymentsCalculated(): void {
    this.remainBalance$.next(this.page.getRemainingBalance());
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

/** A new gift card counts only after it is submitted, so that no dialog interrupts the typing. */
function isPaying({ isSelected, kind, isSubmitted }: PaymentMethodBase): boolean {
  return isSelected && (kind !== 'newGiftCard' || isSubmitted);
}
