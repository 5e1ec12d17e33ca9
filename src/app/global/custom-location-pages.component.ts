import { Component, computed, inject, input, signal } from '@angular/core';
import { ActivatedRoute, Params, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { exhaustMap, switchMap } from 'rxjs';
import { CityInfo, GorvelCMSService } from '../../core/api/gorvel-cms.service';
import { HandoffMode } from '../../core/models/basket-mode';
import { StateSummary } from '../../core/models/cms-content.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { BusyDirective } from '../../core/shell/busy.directive';
import { PageVisit, PageWork } from '../../core/shell/page-visit';
import { SeoService } from '../../core/shell/seo.service';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { CustomFinderService } from '../location/custom-finder.service';
import { Brand } from '../settings/brands.data';
import { Environment } from '../settings/environment';
import { CustomLocationCardComponent } from '../shared/custom-location-card.component';
import { FailedLoadComponent } from '../shared/failed-load.component';
import { CustomFooterComponent } from '../shell/custom-footer.component';

/** The directory, and the part for the current URL. */
interface Directory {
  states: StateSummary[];
  activeState?: StateSummary;
  activeCity?: CityInfo;
}

const isSame = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** The directory of restaurants: all states, the cities of a state, or the restaurants of a city. */
@Component({
  selector: 'app-custom-location-pages',
  templateUrl: './custom-location-pages.component.html',
  styleUrl: './custom-location-pages.component.css',
  imports: [
    BusyDirective,
    CustomFooterComponent,
    CustomLocationCardComponent,
    FailedLoadComponent,
    IonContent,
    RouterLink,
    SvgIconComponent,
  ],
})
export class CustomLocationPagesComponent {
  /** Slug of a product to open with the order. */
  readonly product = input<string>();

  protected readonly environment = Environment;
  private readonly route = inject(ActivatedRoute);
  private readonly cms = inject(GorvelCMSService);
  private readonly seo = inject(SeoService);
  private readonly finder = inject(CustomFinderService);
  private readonly state = inject(AppStateSelectors).now;
  private readonly visit = new PageVisit();
  protected readonly lookUps = new PageWork(this.visit, switchMap);
  protected readonly ordering = new PageWork(this.visit, exhaustMap);

  readonly routeParams = signal<Params>(this.route.snapshot.params);
  readonly authentication = computed(() => this.state().authentication);
  readonly storeName = computed(() => this.state().selectedLocation?.name ?? '');

  private readonly directory = signal<Directory | null>(null);
  readonly states = computed(() => this.directory()?.states ?? []);
  readonly activeState = computed(() => this.directory()?.activeState);
  readonly activeCity = computed(() => this.directory()?.activeCity);

  /** Whether there is no list to show. If a later request fails, the old list stays. */
  protected readonly hasFailed = computed(() => this.lookUps.hasFailed() && !this.directory());
  protected readonly isWaiting = computed(() => !this.directory() && !this.hasFailed());
  /** Whether the URL is for a place without restaurants. */
  protected readonly isUnknown = computed(
    () => !!this.directory() && !!this.routeParams()['state'] && !this.activeState(),
  );
  /** Depends on the URL, because the place itself is loaded later. */
  protected readonly picture = computed(() => {
    const { state, city } = this.routeParams();
    if (city) return 'shake-maple';
    return state ? 'crispy-chicken' : 'pin';
  });
  /** "Dayton, Ohio"; empty if the URL is for no known place. */
  protected readonly area = computed(() =>
    [this.activeCity()?.name, this.activeState()?.displayName].filter(Boolean).join(', '),
  );

  ionViewWillEnter(): void {
    this.visit.begin();
    this.visit.follow(this.route.params, (params) => this.loadPage(params));
  }

  ionViewWillLeave(): void {
    this.visit.end();
  }

  /** Shows the old list until the new one is loaded. */
  loadPage(params: Params): void {
    this.routeParams.set(params);
    this.lookUps.begin(async () => {
      const directory = await this.visit.until(this.lookUp(params));
      if (params !== this.routeParams()) return;
      this.directory.set(directory);
      this.setMetadata();
    });
  }

  setMetadata(): void {
    const state = this.activeState();
    if (!state) return this.seo.addSeoData(this.route);
    const { vendorName } = Environment;
    const place = [this.activeCity()?.name, state.name].filter(Boolean).join(' ');
    this.seo.setCustomMetaData({
      title: `Order Online | ${vendorName}`,
      description: `Explore ${vendorName}. ${this.storeName()}, ${place}. ${Brand.invitation}`,
      keywords: `Order | Delivery | ${vendorName}`,
      robots: '',
    });
  }

  makeBasketAt(restaurant: Restaurant): void {
    this.basketAttempt([restaurant]);
  }

  makeCurbsideAt(restaurant: Restaurant): void {
    this.basketAttempt([restaurant], 'curbside');
  }

  /** The finder service itself shows failures. */
  basketAttempt(restaurants: Restaurant[], mode?: HandoffMode): void {
    this.ordering.begin(() => this.finder.basketAttempt(restaurants, null, mode, this.product()));
  }

  /** Returns a city's name as it is in URLs. */
  protected segmentOf(city: string): string {
    return city.replace(' ', '-');
  }

  private async lookUp({ state, city }: Params): Promise<Directory> {
    const states = await this.cms.getStates();
    const activeState = states.find(({ name }) => isSame(name, state ?? ''));
    if (!activeState || !city) return { states, activeState };
    const summary = activeState.cities?.find(({ name }) => isSame(this.segmentOf(name), city));
    const activeCity = summary && (await this.cms.getCityInfo(summary.datauri));
    return activeCity ? { states, activeState, activeCity } : { states };
  }
}
