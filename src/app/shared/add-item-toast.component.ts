import { ChangeDetectionStrategy, Component } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { BAG_TOASTS } from './add-item-toast';

/** Shows the toasts about the bag, over all pages. */
@Component({
  selector: 'app-add-item-toast',
  host: { role: 'status' },
  template: `
    <p id="addItemToast" class="toast" [class.animate_in]="toasts.added.isShown()">
      <svg type="plus-24"></svg>
      @for (message of [toasts.added.message()]; track message) {
        <span>{{ message.text }}</span>
      }
    </p>
    <p id="orderPlaceToast" class="toast" [class.animate_in]="toasts.restaurant.isShown()">
      <span><svg type="bag-24"></svg></span>
      @for (message of [toasts.restaurant.message()]; track message) {
        <span>{{ message.text }}</span>
      }
    </p>
    <p id="offerItemToast" class="toast" [class.animate_in]="toasts.offer.isShown()">
      <span><svg type="burger"></svg></span>
      @for (message of [toasts.offer.message()]; track message) {
        <span>{{ message.text }}</span>
      }
      <svg type="star-yellow"></svg>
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
      pointer-events: none; /* the message may cover a button */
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
    /* Above the bag's bar, which is higher if the text is large. */
    @media (max-width: 19em) {
      p {
        bottom: 9rem;
      }
    }
    /* Above the bar with the categories, which the guest needs next. */
    :host-context(.kiosk) > p {
      bottom: 15.5rem;
    }
  `,
  imports: [SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddItemToastComponent {
  protected readonly toasts = BAG_TOASTS;
}
