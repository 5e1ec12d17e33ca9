import { Directive, computed, inject, input, signal } from '@angular/core';
import { HANDOFF_NAMES } from '../i18n/handoff-names';
import { HANDOFF_MODES, HandoffMode } from '../models/basket-mode';
import { HoursLabel, Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { LocationService } from '../shell/location.service';
import { modalCloser } from '../shell/modal-closer';
import { NativeShellService } from '../shell/native-shell.service';

/** The week's hours of a hand-off mode. Without online orders, only delivery has hours. */
export interface HoursSection {
  tab: string;
  label: string;
  hours: HoursLabel[];
}

/** A restaurant's hours by hand-off mode, of which at most one is shown. */
@Directive()
export abstract class LocationHoursBase {
  readonly location = input.required<Restaurant>();

  protected readonly environment = CoreEnvironment;
  protected readonly startingTab: string = 'pickupHours';
  /** `null` if every section is collapsed. */
  readonly currentTab = signal<string | null>(this.startingTab);
  readonly sections = computed(() => hoursSections(this.location()));

  private readonly locationService = inject(LocationService);
  private readonly nativeShell = inject(NativeShellService);
  private readonly close = modalCloser();

  onTabChange(tab: string): void {
    this.currentTab.set(tab);
  }

  /** With `toggle` a second press closes the section. */
  onHandoffChange(tab: string, toggle = false): void {
    this.currentTab.update((current) => (toggle && current === tab ? null : tab));
  }

  directionsClick(event: Event): void {
    event.preventDefault();
    this.locationService.directionsClick(this.location());
  }

  externalSite(): void {
    this.nativeShell.launchBrowser(this.location().directionsURL);
  }

  /** Does nothing if the hours aren't in a dialog. */
  closeLocationHoursModal(): void {
    void this.close();
  }
}

export function hoursSections(restaurant: Restaurant): HoursSection[] {
  const business = restaurant.getBusinessHours() && (restaurant.carryoutHoursLabel ?? []);
  /** The hours of this hand-off, or those of the restaurant. */
  const own = (calendar: string) => (restaurant.getHours(calendar) ? restaurant.generateLabels(calendar) : business);
  const delivery = restaurant.canDeliver() && restaurant.dispatchHoursLabel;
  const sections: Record<HandoffMode, [tab: string, hours: HoursLabel[] | false | undefined] | null> = {
    pickup: ['pickupHours', restaurant.canpickup && business],
    curbside: ['curbsideHours', restaurant.supportscurbside && own('curbsidepickup')],
    drivethru: ['driveThruHours', restaurant.supportsdrivethru && own('drivethru')],
    dinein: null,
    // For both kinds of delivery.
    delivery: ['deliveryHours', delivery],
    dispatch: null,
  };
  return HANDOFF_MODES.flatMap((mode) => {
    const [tab, hours] = sections[mode] ?? [];
    if (!tab || !hours) return [];
    const isShown = restaurant.supportsonlineordering || hours === delivery;
    return [{ tab, label: HANDOFF_NAMES.order[mode], hours: isShown ? hours : [] }];
  });
}
