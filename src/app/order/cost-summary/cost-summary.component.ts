import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { costRows } from '../../../core/checkout/cost-rows';
import { Basket } from '../../../core/models/basket.model';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { price } from '../../../core/util/price';
import { PricePipe } from '../../../core/util/price.pipe';
import { AnnouncedChangeComponent } from '../../shared/announced-change.component';
import { appliedRewardCost } from './applied-reward-cost';

/** The amounts of a basket, before and after the payment. */
@Component({
  selector: 'app-cost-summary',
  templateUrl: './cost-summary.component.html',
  styleUrl: './cost-summary.component.css',
  imports: [AnnouncedChangeComponent, PricePipe, SvgIconComponent],
  host: { '[class.total-below]': 'totalBelow()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CostSummaryComponent {
  readonly basket = input.required<Basket>();
  /** Whether to add that the total is an estimate. */
  readonly estimated = input(false);
  /** Whether to leave out the total, because the page shows it beside its button. */
  readonly totalBelow = input(false);
  /** Whether the basket is about to get a tip. Its row is already there, so that the tip moves nothing. */
  readonly awaitsTip = input(false);

  private readonly appliedRewardStarCost = appliedRewardCost(this.basket);
  protected readonly rows = computed(() =>
    costRows(this.basket(), this.appliedRewardStarCost(), { awaitsTip: this.awaitsTip() }),
  );
  protected readonly total = computed(() => {
    const { label, amount } = this.rows().at(-1)!;
    return `${label} ${price(amount)}`;
  });
}
