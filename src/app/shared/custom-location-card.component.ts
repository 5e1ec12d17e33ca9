import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { TimingService } from '../../core/handoff/timing.service';
import { LocationCardBase } from '../../core/locations/location-card.base';
import { MapProviderService } from '../../core/maps/map-provider.service';
import { HandoffMode } from '../../core/models/basket-mode';
import { Restaurant } from '../../core/models/restaurant.model';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { favoriteLocationReport } from './favorite-location-report';
import { HeartComponent } from './heart.component';

type Handoff = [label: string, icon: string, isOffered: (restaurant: Restaurant) => boolean];

const CURBSIDE: Handoff = ['curbside', 'curbside-24', ({ supportscurbside }) => supportscurbside];
const DRIVE_THRU: Handoff = ['drive_thru', 'drivethru-color', ({ supportsdrivethru }) => supportsdrivethru];

/** The hand-offs that a card lists, in this order; `null` for those that it doesn't list. */
const LIST_HANDOFFS: Record<HandoffMode | 'elsewhere', Handoff | null> = {
  drivethru: DRIVE_THRU,
  pickup: ['takeout', 'takeout-color', ({ canpickup }) => canpickup],
  elsewhere: [
    '3rd_party',
    'curbside-color',
    ({ supportsonlineordering, gorvel }) => !supportsonlineordering && !!gorvel?.redirect && !Environment.isKiosk,
  ],
  // For both kinds of delivery.
  delivery: ['delivery', 'delivery-color', (restaurant) => restaurant.canDeliver()],
  dispatch: null,
  curbside: CURBSIDE,
  dinein: null,
};
/** The same in the layout "locationPageLayout". */
const PAGE_HANDOFFS: Record<HandoffMode, Handoff | null> = {
  pickup: ['pickup', 'takeout-color', ({ canpickup }) => canpickup],
  curbside: CURBSIDE,
  drivethru: DRIVE_THRU,
  dinein: null,
  delivery: null,
  dispatch: null,
};

/**
 * A restaurant in a list. `layout` is "locationPageLayout", "finder-select", or any other value for the finder's own
 * layout.
 */
@Component({
  selector: 'app-custom-location-card',
  templateUrl: './custom-location-card.component.html',
  styleUrl: './custom-location-card.component.css',
  imports: [Ga4EventDirective, HeartComponent, NgTemplateOutlet, SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'customCss()', '(click)': 'isSelectable() && onMouseClicked()', '(mouseenter)': 'mouseover()' },
})
export class CustomLocationCardComponent extends LocationCardBase implements OnInit {
  /** Whether the guest pointed at this restaurant last. */
  readonly hovered = input(false);

  readonly locationHovered = output<Restaurant>();
  readonly locationLoaded = output<Restaurant>();

  protected override readonly environment = Environment;
  private readonly timing = inject(TimingService);
  private readonly map = inject(MapProviderService);
  protected override readonly asksToRemove = true;
  protected override readonly favoriteChanged = favoriteLocationReport();

  /** A signal, because a long list would otherwise compute this at each rendering. */
  protected readonly isOpen = computed(() => this.timing.takesOrders(this.restaurant()));

  protected readonly isSelectable = computed(() => !['locationPageLayout', 'finder-select'].includes(this.layout()));
  protected readonly isSelected = computed(() => this.location()?.id === this.selectedLocationId());
  protected readonly isHovered = computed(() => this.hovered() && !this.environment.isMobileApp);
  protected readonly handoffs = computed(() =>
    Object.values(this.isSelectable() ? LIST_HANDOFFS : PAGE_HANDOFFS).flatMap((handoff) =>
      handoff?.[2](this.restaurant()) ? [handoff] : [],
    ),
  );
  /** Why the guest can't order in the app; empty if they can. */
  protected readonly notice = computed(() => {
    const { supportsonlineordering } = this.restaurant();
    if (supportsonlineordering) return this.isOpen() ? '' : 'Common.Labels.restaurant_closed';
    const { availability3rdPartyDelivery, availabilityOnlineUnsupported } = this.environment;
    return this.orderingSite() ? availability3rdPartyDelivery : availabilityOnlineUnsupported;
  });
  protected readonly heartEvent = computed(() => ({
    event_name: this.isSaved() ? 'location_unfavorite' : 'location_favorite',
    store_name: this.restaurant().name,
    store_id: this.restaurant().id,
  }));

  ngOnInit(): void {
    const location = this.location();
    if (location) this.locationLoaded.emit(location);
  }

  /** Emits `pickup`, which the page ignores if the restaurant doesn't offer it. */
  override orderNowClick(event?: Event): void {
    event?.stopPropagation();
    this.orderNow.emit('pickup');
  }

  /** Doesn't stop the click, so that it also selects the card. */
  override clickHeart(_event: Event, restaurant: Restaurant): void {
    void this.toggleFavorite(restaurant);
  }

  onMouseClicked(): void {
    const restaurant = this.restaurant();
    const wasSelected = this.isSelected();
    this.onLocationSelected(restaurant);
    if (!wasSelected) this.map.onSelectedLocationMarker(restaurant.id);
  }

  mouseover(): void {
    if (!this.environment.isMobileApp) this.locationHovered.emit(this.restaurant());
  }

  // For other brands.

  readonly isTakeoutOpen = computed(() => !!this.location()?.canpickup && this.timing.isTakeoutOpen(this.restaurant()));
  readonly isCurbsideOpen = computed(
    () => !!this.location()?.supportscurbside && this.timing.isCurbsideOpen(this.restaurant()),
  );
  readonly isDriveThruOpen = computed(
    () => !!this.location()?.supportsdrivethru && this.timing.isDriveThruOpen(this.restaurant()),
  );
}
