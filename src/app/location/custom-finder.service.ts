import { Injectable, inject } from '@angular/core';
import { FinderService } from '../../core/locations/finder.service';
import { GlobalErrorStateService } from './global-error-state.service';

/** The brand's way to begin an order: a reward or a saved product that the guest came with is carried into it. */
@Injectable({ providedIn: 'root' })
export class CustomFinderService extends FinderService {
  private readonly errorState = inject(GlobalErrorStateService);

  override basketAttempt(...attempt: Parameters<FinderService['basketAttempt']>): Promise<void> {
    this.errorState.setDispatchOrderError(null);
    return super.basketAttempt(...attempt);
  }

  /** The bag puts the reward on the order. */
  applyRewardFlow(rewardFlowId: string): Promise<boolean> {
    return this.router.navigate(['/order/my-bag'], { queryParams: { rewardFlowId } });
  }

  /** That nobody delivers there stands on the page, which needs no alert over it. */
  protected override handleBasketAttemptError(failure: unknown, wish: { nobodyDelivers: boolean }): void {
    const isShown = wish.nobodyDelivers && this.errorState.setDispatchOrderError(failure);
    if (!isShown) super.handleBasketAttemptError(failure, wish);
  }

  protected override enter(path: string[]): Promise<boolean> {
    const { rewardFlowId, savedProductId } = this.router.parseUrl(this.router.url).queryParams;
    if (rewardFlowId) return this.applyRewardFlow(rewardFlowId);
    return this.router.navigate(path, { queryParams: savedProductId ? { savedProductId } : {} });
  }
}
