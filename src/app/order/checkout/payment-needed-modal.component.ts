/*
 * Shows the open amount that its opener passes in, and closes itself through `modalCloser` when
 * the button is tapped. In the template, the backslash before the dollar sign keeps it as text;
 * without it, JavaScript would begin a substitution there.
 */
import { Component, input } from '@angular/core';
import { modalCloser } from '../../../core/shell/modal-closer';

/** Asks for another payment, because the selected ones don't cover the total. */
@Component({
  selector: 'payment-needed-modal',
  template: `
    <section class="panel">
      <img src="/assets/images/check-in-store-card.png" alt="Payment needed modal" width="160" height="112" />
      <h1>Additional payment needed</h1>
      <p>Please select an additional form of payment to pay the remaining balance of \${{ remainingBalance() }}</p>
      <button type="button" class="btn" (click)="close()">Select Payment</button>
    </section>
  `,
  styles: 'img { align-self: center; }',
})
export class PaymentNeededModalComponent {
  /** In dollars. */
  readonly remainingBalance = input.required<number>();
  protected readonly close = modalCloser();
}
