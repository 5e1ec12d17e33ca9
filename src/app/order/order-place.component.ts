import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { HandoffMode } from '../../core/models/basket-mode';
import { Basket } from '../../core/models/basket.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

const LABELS: Record<HandoffMode, string> = {
  pickup: 'Common.Labels.pick_up',
  curbside: 'Common.Labels.Curbside',
  drivethru: 'Order.handoff_options.drive_thru',
  delivery: 'Common.Labels.Delivery',
  dispatch: 'Common.Labels.Delivery',
  dinein: 'Common.Labels.DineIn',
};

/** How an order is handed over and where. The address leads to the page on which it can be changed. */
@Component({
  selector: 'app-order-place',
  template: `
    <span class="icon-tile"><svg [type]="isDineIn() ? 'burger-primary' : 'location-24'"></svg></span>
    <div>
      <p class="h6">{{ label() | translate }}</p>
      @if (address(); as text) {
        <p>
          @if (!isDineIn()) {
            {{ 'Common.Labels.To' | translate }}:
          }
          <a class="link" [routerLink]="basket().isDelivery() ? '/order/action/delivery' : '/'">{{ text }}</a>
        </p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 0.6875rem;
    }
    .h6 {
      margin-bottom: 0.125rem;
    }
  `,
  imports: [RouterLink, SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OrderPlaceComponent {
  readonly basket = input.required<Basket>();
  readonly location = input<Restaurant | null>();

  protected readonly isDineIn = computed(() => this.basket().isDineIn());
  protected readonly label = computed(() => LABELS[this.basket().deliverymode]);
  protected readonly address = computed(() => {
    const { deliveryaddress } = this.basket();
    const place = this.basket().isDelivery() ? deliveryaddress : this.location();
    if (!place) return '';
    const zip = 'zipcode' in place ? place.zipcode : (place as Restaurant).zip;
    return `${place.streetaddress}, ${place.city}, ${place.state ?? ''} ${zip}`;
  });
}
