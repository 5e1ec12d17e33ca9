import { CdkTrapFocus } from '@angular/cdk/a11y';
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, output, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TimingService } from '../../core/handoff/timing.service';
import { HANDOFF_NAMES } from '../../core/i18n/handoff-names';
import { LocationCardBase } from '../../core/locations/location-card.base';
import { HANDOFF_MODES, HandoffMode } from '../../core/models/basket-mode';
import { HoursLabel, Restaurant } from '../../core/models/restaurant.model';
import { Environment } from '../settings/environment';
import { CloseButtonComponent } from '../shared/close-button.component';
import { closeOnBack } from '../shared/close-on-back';
import { favoriteLocationReport } from '../shared/favorite-location-report';
import { HeartComponent } from '../shared/heart.component';

interface HandoffHours {
  mode: HandoffMode;
  label: string;
  hours: HoursLabel[];
}

/** A restaurant's details over the finder: address, hours for each hand-off mode, and the buttons to order. */
@Component({
  selector: 'app-custom-location-detail-drawer',
  templateUrl: './custom-location-detail-drawer.component.html',
  styleUrl: './custom-location-detail-drawer.component.css',
  imports: [CdkTrapFocus, CloseButtonComponent, HeartComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.active]': '!!location()', '(keydown.escape)': 'closeLocationDrawer()' },
})
export class CustomLocationDetailDrawerComponent extends LocationCardBase {
  protected override readonly environment = Environment;
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- the finder uses this name
  readonly onHandoffChange = output<boolean>();

  protected readonly tabs = computed(() => (this.location() ? handoffHours(this.restaurant()) : []));
  /** The hand-off mode whose hours are shown; at first the restaurant's first one. */
  override readonly currentTab = linkedSignal<unknown, HandoffMode>({
    source: this.location,
    computation: () => untracked(this.tabs)[0]?.mode ?? 'pickup',
  });

  private readonly timing = inject(TimingService);
  protected override readonly asksToRemove = true;
  protected override readonly favoriteChanged = favoriteLocationReport();

  readonly isTakeoutOpen = computed(() => !!this.location() && this.timing.isTakeoutOpen(this.restaurant()));
  readonly isCurbsideOpen = computed(() => !!this.location() && this.timing.isCurbsideOpen(this.restaurant()));
  readonly isDriveThruOpen = computed(() => !!this.location() && this.timing.isDriveThruOpen(this.restaurant()));
  readonly isDeliveryOpen = computed(() => !!this.location() && this.timing.isDeliveryOpen(this.restaurant()));
  readonly isCurbsideOpenLater = computed(
    () =>
      !this.isCurbsideOpen() &&
      !!this.location()?.supportscurbside &&
      this.timing.isBeforeCurbsideHoursToday(this.restaurant()),
  );

  readonly showOrderButton = computed(() => !!this.location()?.supportsonlineordering && this.getOrderingStatus());
  readonly orderButtonCopy = computed(() =>
    this.location()?.supportsonlineordering ? this.getOrderButtonCopy() : 'Unavailable',
  );

  protected readonly hours = computed(() => this.tabs().find(({ mode }) => mode === this.currentTab())?.hours ?? []);

  constructor() {
    super();
    closeOnBack(
      () => !!this.location(),
      () => this.closeLocationDrawer(),
    );
  }

  /** Whether an order with the current mode can start here. Deliveries start on the finder's other tab. */
  getOrderingStatus(): boolean {
    switch (this.currentTab()) {
      case 'pickup':
        return this.isTakeoutOpen();
      case 'curbside':
        return this.isCurbsideOpen() || this.isCurbsideOpenLater();
      case 'drivethru':
        return this.isDriveThruOpen();
      case 'dinein':
      case 'delivery':
      case 'dispatch':
        return false;
    }
  }

  getOrderButtonCopy(): string {
    if (this.currentTab() === 'delivery') return 'Start Order';
    if (!this.getOrderingStatus()) return 'Unavailable';
    return this.currentTab() === 'curbside' && !this.isCurbsideOpen() ? 'Schedule Order' : 'Start Order';
  }

  override orderNowClick(event?: Event, mode: HandoffMode = 'pickup'): void {
    event?.stopPropagation();
    this.orderNow.emit(mode);
  }

  /** Emits `undefined`, so that the page closes the drawer. */
  override closeLocationDrawer(): void {
    this.useThisLocation.emit(undefined);
  }

  closeAndGoToDelivery(): void {
    this.onHandoffChange.emit(true);
    this.closeLocationDrawer();
  }
}

/** Returns the restaurant's hand-off modes that have hours. */
function handoffHours(restaurant: Restaurant): HandoffHours[] {
  const hoursOf = (calendar: string) => !!restaurant.getHours(calendar) && restaurant.generateLabels(calendar);
  const hours: Record<HandoffMode, HoursLabel[] | false | undefined> = {
    pickup: restaurant.canpickup && hoursOf('business'),
    curbside: restaurant.supportscurbside && hoursOf('curbsidepickup'),
    drivethru: restaurant.supportsdrivethru && hoursOf('drivethru'),
    dinein: false,
    // For both kinds of delivery.
    delivery: restaurant.canDeliver() && !!restaurant.getHours('dispatch') && restaurant.dispatchHoursLabel,
    dispatch: false,
  };
  return HANDOFF_MODES.flatMap((mode) => {
    const rows = hours[mode];
    return rows ? [{ mode, label: HANDOFF_NAMES.finder[mode], hours: rows }] : [];
  });
}
