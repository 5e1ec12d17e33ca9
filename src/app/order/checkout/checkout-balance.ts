import { signal } from '@angular/core';
import { BehaviorSubject, debounceTime, distinctUntilChanged } from 'rxjs';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { Modals } from '../../../core/shell/modals';
import type { PageVisit } from '../../../core/shell/page-visit';
import type { CustomCheckoutComponent } from './custom-checkout.component';

/** Asks for another payment when the chosen ones don't cover the order. */
export class CheckoutBalance {
  private readonly modals = new Modals();
  /** What is still to be paid, once the last change has settled. */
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

  /** The tiles have shared the total anew. */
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

/** A gift card whose number is still being typed pays nothing yet, and its owner must not be interrupted. */
function isPaying({ isSelected, kind, isSubmitted }: PaymentMethodBase): boolean {
  return isSelected && (kind !== 'newGiftCard' || isSubmitted);
}
