import { ChangeDetectionStrategy, Component } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** The toasts about the bag. They belong to no page, since many a page is left as soon as it has something to tell. */
@Component({
  selector: 'app-add-item-toast',
  host: { role: 'status' },
  template: `
    <p id="addItemToast" class="toast"><svg type="plus-24"></svg> <span></span></p>
    <p id="orderPlaceToast" class="toast">
      <span><svg type="bag-24"></svg></span> <span></span>
    </p>
  `,
  styles: `
    p {
      position: absolute;
      bottom: 5.5rem;
      left: 50%;
      width: max-content;
      max-width: calc(100% - 2rem);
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
