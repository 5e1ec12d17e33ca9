import { inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { MissingCode } from '../../../core/shell/missing-code.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { MissingFile, isAnswered } from '../../../core/util/load-file';
import { pause } from '../../../core/util/pause';
import { SECOND } from '../../../core/util/within';

const PAGE = '/order/confirmation';
const PLACED = 'Thank you, your order is placed! You will see it here as soon as the connection allows.';

/** Opens the page of the placed order. Without a connection, first waits until the page's code can be loaded. */
export class CheckoutConfirmation {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  private readonly missingCode = inject(MissingCode);
  /** The text that explains why the order isn't visible yet. */
  readonly delay = signal<string | null>(null);

  fetch(): Promise<unknown> {
    return import('../confirmation/custom-confirmation-page.component');
  }

  async open(): Promise<void> {
    // Stop if the member signs out, or the next guest uses the kiosk.
    const placed = this.lastOrder();
    const isSameOrder = () => this.lastOrder() === placed;
    this.missingCode.forgetEntries();
    const patience = setTimeout(() => this.delay.set(PLACED), 2 * SECOND);
    while ((await this.isOutOfReach()) && isSameOrder()) await pause(SECOND);
    clearTimeout(patience);
    if (isSameOrder()) await this.router.navigateByUrl(PAGE);
    this.delay.set(null);
  }

  /** Whether the host doesn't respond. If it does, but the code fails, `PageChores` handles it when the page opens. */
  private isOutOfReach(): Promise<boolean> {
    return this.fetch().then(
      () => false,
      ({ status }: MissingFile) => !isAnswered(status),
    );
  }

  private lastOrder(): string | undefined {
    return this.state().lastSessionOrder?.orderResponse?.id;
  }
}
