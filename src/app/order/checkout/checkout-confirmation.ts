import { inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { documentOfToday } from '../../../core/shell/missing-code.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { onDemand } from '../../../core/util/on-demand';
import { pause } from '../../../core/util/pause';
import { SECOND } from '../../../core/util/within';
import { Environment } from '../../settings/environment';

const PAGE = '/order/confirmation';
const PLACED = 'Thank you, your order is placed! You will see it here as soon as the connection allows.';

/** Opens the page of the placed order. Whoever has paid has to see it, however long its code stays away. */
export class CheckoutConfirmation {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  /** Says why the order can't be seen yet. */
  readonly delay = signal<string | null>(null);

  fetch(): Promise<unknown> {
    return onDemand(() => import('../confirmation/custom-confirmation-page.component'));
  }

  async open(): Promise<void> {
    // Who logs out meanwhile, or uses the kiosk next, has nothing to do with it.
    const placed = this.lastOrder();
    const isHers = () => this.lastOrder() === placed;
    const patience = setTimeout(() => this.delay.set(PLACED), 2 * SECOND);
    let isBack = false;
    while (!(await this.isCodeThere()) && isHers()) {
      // Some browsers remember a part of the code as missing: then only a new start helps. A kiosk would forget the guest.
      if (isBack && !Environment.isKiosk) return location.assign(PAGE);
      await pause(SECOND);
      isBack = (await documentOfToday()) !== undefined;
    }
    clearTimeout(patience);
    this.delay.set(null);
    if (isHers()) await this.router.navigateByUrl(PAGE);
  }

  private isCodeThere(): Promise<boolean> {
    return this.fetch().then(
      () => true,
      () => false,
    );
  }

  private lastOrder(): string | undefined {
    return this.state().lastSessionOrder?.orderResponse?.id;
  }
}
