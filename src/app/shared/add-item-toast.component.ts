import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** The word that `showAddItemToast` lets a page say. Each page that adds items without being left has one. */
@Component({
  selector: 'app-add-item-toast',
  host: { role: 'status' },
  template: '<p id="addItemToast" class="toast"><svg type="plus-24"></svg> Item {{ done() }}!</p>',
  styles: `
    p {
      position: fixed;
      bottom: 6rem;
      left: 50%;
      z-index: 6;
      visibility: hidden;
      opacity: 0;
      translate: -50% 1rem;
      transition:
        opacity var(--time-move),
        translate var(--time-move) var(--ease-spring),
        visibility var(--time-move);

      &.animate_in {
        visibility: visible;
        opacity: 1;
        translate: -50%;
      }
    }
  `,
  imports: [SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddItemToastComponent {
  readonly done = input('added');
}
