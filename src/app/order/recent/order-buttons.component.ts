import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The buttons of an order's tile: reorder and view. */
@Component({
  selector: 'app-order-buttons',
  host: { class: 'answers' },
  template: `
    @let again = 'Common.Labels.recent_favs_reorder' | translate;
    <button
      type="button"
      class="btn btn--secondary btn--sm"
      [attr.aria-label]="again + '. Click to reorder ' + order() + '.'"
      (click)="reorder.emit()"
    >
      {{ again }}
    </button>
    @let look = 'Common.Labels.recent_favs_view_order' | translate;
    <button
      type="button"
      class="btn btn--sm"
      [attr.aria-label]="look + '. Click to view ' + order() + '.'"
      (click)="view.emit()"
    >
      {{ look }}
    </button>
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderButtonsComponent {
  /** The order's name in the labels of the buttons: "your order with Fries". */
  readonly order = input.required<string>();
  readonly reorder = output();
  readonly view = output();
}
