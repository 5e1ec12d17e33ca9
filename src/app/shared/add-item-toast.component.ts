import { ChangeDetectionStrategy, Component } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** What `showAddItemToast` shows. It belongs to no page, since many a page is left as soon as it has added something. */
@Component({
  selector: 'app-add-item-toast',
  host: { role: 'status' },
  template: '<p id="addItemToast" class="toast"><svg type="plus-24"></svg> <span></span></p>',
  styles: `
    p {
      position: absolute;
      bottom: 5.5rem;
      left: 50%;
      width: max-content;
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
export class AddItemToastComponent {}
