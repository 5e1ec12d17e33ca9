/*
 * Lists the products of an order, each with its chosen options, quantity and, on request, price.
 * With prices, a quantity appears only from 2 upwards, and without them from 1. Rows are computed
 * from the input signal, so they are built again only when the lines change.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { PricePipe } from '../../../core/util/price.pipe';
import { FilterChoicesPipe } from './filter-choices.pipe';

/** The lines of an order. */
@Component({
  selector: 'app-order-lines',
  template: `
    <ul class="lines">
      @for (row of rows(); track $index) {
        <li>
          <div>
            <p class="h7">{{ row.line.name }}</p>
            @if (row.options) {
              <p class="soft">{{ row.options }}</p>
            }
          </div>
          <div class="numbers">
            @if (priced()) {
              <p>{{ row.line.totalcost | price }}</p>
            }
            @if (row.line.quantity > (priced() ? 1 : 0)) {
              <p class="soft">Qty: {{ row.line.quantity }}</p>
            }
          </div>
        </li>
      }
    </ul>
  `,
  styles: `
    li {
      display: flex;
      justify-content: space-between;
      gap: var(--space-4);
      padding: 0.375rem 0;
    }
    .numbers {
      flex: none;
      text-align: end;
    }
  `,
  imports: [PricePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderLinesComponent {
  readonly lines = input.required<BasketProduct[]>();
  /** Whether to show the price of each line. */
  readonly priced = input(false);

  protected readonly rows = computed(() =>
    this.lines().map((line) => {
      // Calls the pipe as a plain class, which works because it has no dependencies. Missing
      // choices become an empty list, so the joined text is empty and the template leaves out its
      // paragraph.
      const choices = new FilterChoicesPipe().transform(line.displayChoices);
      return { line, options: choices.map(({ name }) => name).join(', ') };
    }),
  );
}
