/*
 * Shows one of two messages, depending on whether a star cost can be read from the basket. The
 * cost is derived from the basket input, so the message follows when the basket changes. The toast
 * keeps no state of its own and leaves closing to its parent.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { Basket } from '../../../core/models/basket.model';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { appliedRewardCost } from '../cost-summary/applied-reward-cost';

/** Shows that a reward or offer was added, and what it costs. */
@Component({
  selector: 'app-reward-cost-toast',
  template: `
    <div class="toast" role="alert" tabindex="0">
      @if (starCost(); as cost) {
        <span class="cost">{{ cost }} <svg type="star-flat"></svg></span>
        <p>Your Reward was added. Zivar will be removed from your account once your order is placed.</p>
      } @else {
        <svg type="star-flat"></svg>
        <p>Your offer was added successfully! Discount will be applied at checkout.</p>
      }
      <app-close-button (click)="closed.emit()" />
    </div>
  `,
  styles: `
    .toast {
      gap: var(--space-3);
      width: 100%;
      padding: var(--space-2) var(--space-2) var(--space-2) var(--space-4);
      border-radius: var(--radius-l);
      font: 500 var(--text-p3) / 1.35 var(--font-text);
    }
    .toast > :first-child {
      display: inline-flex;
      flex: none;
      align-items: center;
      gap: 0.25rem;
      width: auto;
      height: auto;
      background: none;
      color: var(--color-star);
      font: var(--weight-display) var(--text-h5) / 1 var(--font-display);
    }
    p {
      flex: 1;
    }
    /* Large text needs the whole width, below the price. */
    @media (max-width: 19em) {
      .toast {
        flex-wrap: wrap;
        justify-content: space-between;
      }
      p {
        order: 1;
        flex-basis: 100%;
      }
    }
  `,
  imports: [CloseButtonComponent, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RewardCostToastComponent {
  /**
   * Must be declared before `starCost`, whose initializer receives this signal itself and not its
   * value. Null and undefined are accepted, so the toast can be rendered without a basket.
   */
  readonly basket = input.required<Basket | null | undefined>();
  /** The price of the reward, such as "-40"; empty for an offer, or if unknown. */
  protected readonly starCost = appliedRewardCost(this.basket);
  /**
   * Emits on a tap on the close button. The toast stays visible until the parent removes it.
   */
  readonly closed = output();
}
