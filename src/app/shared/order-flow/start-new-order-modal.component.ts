import { Component } from '@angular/core';
import { modalCloser } from '../../../core/shell/modal-closer';

export interface StartNewOrderAnswer {
  continue?: true;
  startNewOrder?: true;
}

/** Asks whether to continue the order in the bag or to start a new one. */
@Component({
  selector: 'app-start-new-order-modal',
  template: `
    <section class="panel">
      <img src="/assets/images/start-new-order-ico.svg" alt="Start new order image" width="96" height="96" />
      <h1>Start new order?</h1>
      <p>
        It looks like you already have items in your bag. Would you like to continue your order or start a new order?
      </p>
      <button type="button" class="btn" (click)="continue()">Continue</button>
      <button type="button" class="link" (click)="startNewOrder()">Start New Order</button>
    </section>
  `,
  styles: 'img { align-self: center; } .link { align-self: center; margin: var(--space-2) 0; }',
})
export class StartNewOrderModalComponent {
  private readonly close = modalCloser();

  continue(): Promise<void> {
    return this.close({ continue: true } satisfies StartNewOrderAnswer);
  }

  startNewOrder(): Promise<void> {
    return this.close({ startNewOrder: true } satisfies StartNewOrderAnswer);
  }
}
