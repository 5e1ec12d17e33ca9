/*
 * Shows a member's point history as slides, one for each tab. The base class supplies the events
 * and the grouped history, from which `groups` derives the lists of the tabs. The selected tab is
 * a signal that `keepSlide` receives together with the slides. The slides are measured again when
 * the page has become visible.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { SlideOptions, SlidesComponent } from '../../../core/shell/slides.component';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { LoyaltyHistoryPageBase } from '../../../punchh/loyalty-history-page.base';
import { Environment } from '../../settings/environment';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { groupDigits } from '../../shared/group-digits';
import { keepSlide } from '../../shared/keep-slide';
import { PullDownComponent } from '../../shared/pull-down.component';
import { memberPoints } from '../../shared/rewards/member-points';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { HistorySectionComponent } from './history-section.component';
import { HistoryGroup, HistoryTab, expired, expiringSoon, isTransaction } from './reward-history';

/**
 * Each `id` is also a key of `groups`, whose type demands a list for every tab.
 */
const TABS: { id: HistoryTab; label: string }[] = [
  { id: 'transactions', label: 'Common.Labels.History' },
  { id: 'available', label: 'Common.Labels.ExpiringSoon' },
  { id: 'expired', label: 'Common.Labels.Expired' },
];

/** The member's points: earned, used and expiring. */
@Component({
  selector: 'app-custom-reward-history',
  templateUrl: './custom-reward-history.component.html',
  styleUrl: './custom-reward-history.component.css',
  imports: [
    CustomFooterComponent,
    FailedLoadComponent,
    HistorySectionComponent,
    IonContent,
    PullDownComponent,
    RouterLink,
    SlidesComponent,
    TranslatePipe,
  ],
})
export class CustomRewardHistoryComponent extends LoyaltyHistoryPageBase {
  protected readonly environment = Environment;
  private readonly trackedEvents = inject(EventStateActions);

  private readonly loyaltyPoints = memberPoints();
  protected readonly loyaltyPointsDisplay = computed(() => groupDigits(this.loyaltyPoints()));

  /**
   * The date pattern for a month's full name.
   */
  protected override readonly monthName = 'MMMM';
  protected override readonly applyCustomEventFilters = isTransaction;
  /**
   * Recomputed when the events or the points change. Until they are loaded, missing events count
   * as an empty list and missing points as 0, so the last two tabs start empty instead of failing.
   */
  protected readonly groups = computed<Record<HistoryTab, HistoryGroup[]>>(() => ({
    transactions: this.history(),
    available: expiringSoon(this.events() ?? [], this.loyaltyPoints() ?? 0),
    expired: expired(this.events() ?? []),
  }));

  protected readonly tabs = TABS;
  /**
   * The position of the tab, not its `id`; 0 is the first one.
   */
  protected readonly currentTab = signal(0);
  /**
   * The lists differ in length, so the height follows the current slide. Swiping is on in the
   * mobile app and in mobile browsers; elsewhere the slides don't follow a drag. The platform is
   * injected here because a field initializer still runs in the injection context.
   */
  protected readonly slideOptions: SlideOptions = {
    autoHeight: true,
    allowTouchMove: !!Environment.isMobileApp || inject(Platform).is('mobileweb'),
  };
  /**
   * `undefined` until the view has been created, so readers must allow for that.
   */
  private readonly slides = viewChild(SlidesComponent);

  constructor() {
    super();
    // Passes the signals themselves, not their values, because the slides don't exist yet in the
    // constructor.
    keepSlide(this.slides, this.currentTab);
  }

  /** The slides had no size while the page was hidden. */
  ionViewDidEnter(): void {
    this.slides()?.update();
  }

  protected logOrderNowClick(): void {
    // The fixed names under which the tap on the order button is tracked. The event carries no
    // further details, so its label and parameters stay empty.
    const event = { event: 'reward_history_order_now_select', category: 'reward_history', action: 'order_now' };
    this.trackedEvents.genericEvent(new GenericTrackingEvent({ ...event, label: '', params: {} }));
  }
}
