import { inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { MissingCode } from '../../../core/shell/missing-code.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { MissingFile, isAnswered } from '../../../core/util/load-file';
import { pause } from '../../../core/util/pause';
import { SECOND } from '../../../core/util/within';

const PAGE = '/order/confirmation';
const PLACED = 'Thank you, your order is placed! You will see it here as soon as the connection allows.';

/** Opens the page of the placed order. Whoever has paid has to see it, however long its code stays away. */
export class CheckoutConfirmation {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  private readonly missingCode = inject(MissingCode);
  /** Says why the order can't be seen yet. */
  readonly delay = signal<string | null>(null);

  fetch(): Promise<unknown> {
    return import('../confirmation/custom-confirmation-page.component');
  }

  async open(): Promise<void> {
    // Who logs out meanwhile, or uses the kiosk next, has nothing to do with it.
    const placed = this.lastOrder();
    const isHers = () => this.lastOrder() === placed;
    this.missingCode.forgetEntries();
    const patience = setTimeout(() => this.delay.set(PLACED), 2 * SECOND);
    while ((await this.isOutOfReach()) && isHers()) await pause(SECOND);
    clearTimeout(patience);
    this.delay.set(null);
    if (isHers()) await this.router.navigateByUrl(PAGE);
  }

  /** If the host responds and the code still fails, the page opens as any other: `PageChores` reloads the app. */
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
