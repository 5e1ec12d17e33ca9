import { Injectable, inject } from '@angular/core';
import { FinderService } from '../../core/locations/finder.service';
import { BAG_TOASTS } from '../shared/add-item-toast';
import { GlobalErrorStateService } from './global-error-state.service';

/** Starts the brand's orders, with the reward or saved product from the URL. */
@Injectable({ providedIn: 'root' })
export class CustomFinderService extends FinderService {
  private readonly errorState = inject(GlobalErrorStateService);

  override basketAttempt(...attempt: Parameters<FinderService['basketAttempt']>): Promise<void> {
    this.errorState.setDispatchOrderError(null);
    return super.basketAttempt(...attempt);
  }

  /** The bag applies the reward. */
  applyRewardFlow(rewardFlowId: string): Promise<boolean> {
    return this.router.navigate(['/order/my-bag'], { queryParams: { rewardFlowId } });
  }

  /** Also says on the page that delivery isn't possible. */
  protected override handleBasketAttemptError(failure: unknown, wish: { nobodyDelivers: boolean }): void {
    if (wish.nobodyDelivers) this.errorState.setDispatchOrderError(failure);
    super.handleBasketAttemptError(failure, wish);
  }

  protected override showChange(text: string): void {
    BAG_TOASTS.restaurant.show(text, 5000);
  }

  protected override enter(path: string[]): Promise<boolean> {
    const { rewardFlowId, savedProductId } = this.router.parseUrl(this.router.url).queryParams;
    if (rewardFlowId) return this.applyRewardFlow(rewardFlowId);
    return this.router.navigate(path, { queryParams: savedProductId ? { savedProductId } : {} });
  }
}
