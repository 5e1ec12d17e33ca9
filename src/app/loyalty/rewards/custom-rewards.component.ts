/*
 * Loads the member's reward tabs, points and wallet at each visit, and keeps track of the selected
 * tab. Entering the page follows the URL's parameters, and each change of them stores the linked
 * offer and starts a load, which then selects that offer's tab. The selection is kept as a header
 * and not as an index, so it survives a reload that adds or removes tabs. The visit has to begin
 * before anything is followed or loaded, and ends when the page is left or destroyed.
 */
import { Component, OnDestroy, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { combineLatest, switchMap } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { PunchhReward } from '../../../core/models/punchh.model';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { PageVisit, PageWork } from '../../../core/shell/page-visit';
import { Saving } from '../../../core/shell/saving';
import { SeoService } from '../../../core/shell/seo.service';
import { SlideOptions, SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { memberRecord } from '../../../core/state/member';
import { memberOwned } from '../../../core/state/member-owned';
import { RELOAD } from '../../../punchh/punchh-api.service';
import { Environment } from '../../settings/environment';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { groupDigits } from '../../shared/group-digits';
import { keepSlide } from '../../shared/keep-slide';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PullDownComponent } from '../../shared/pull-down.component';
import { CustomRewardCardComponent } from '../../shared/rewards/custom-reward-card/custom-reward-card.component';
import { memberPoints } from '../../shared/rewards/member-points';
import { MemberReward, PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { OFFERS_TAB, RewardGroup } from '../../shared/rewards/reward-group.model';
import { RewardParamsService } from '../../shared/rewards/reward-params.service';
import { StarTrackerComponent } from '../../shared/star-tracker/star-tracker.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { tabOfReward } from './tab-of-reward';

/** The member's points, their rewards, and offers. */
@Component({
  selector: 'app-custom-rewards',
  templateUrl: './custom-rewards.component.html',
  styleUrl: './custom-rewards.component.css',
  imports: [
    BusyDirective,
    CustomFooterComponent,
    CustomRewardCardComponent,
    FailedLoadComponent,
    IonContent,
    PullDownComponent,
    RouterLink,
    SlidesComponent,
    StarTrackerComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomRewardsComponent implements OnDestroy {
  protected readonly environment = Environment;
  private readonly actions = inject(AppStateActions);
  private readonly trackedEvents = inject(EventStateActions);
  private readonly session = inject(MemberSession);
  private readonly helper = inject(PunchhHelperService);
  private readonly rewardParams = inject(RewardParamsService);
  private readonly orderFlow = inject(OrderFlowService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly visit = new PageVisit();

  protected readonly member = toSignal(memberRecord(inject(AppStateSelectors)));
  protected readonly points = memberPoints();
  /**
   * Unknown points count as 0 here, which locks each tab with a price above 0.
   */
  protected readonly loyaltyPoints = computed(() => this.points() ?? 0);
  /**
   * Uses the points without the fallback, so that an unknown balance isn't passed on as 0.
   */
  protected readonly loyaltyPointsDisplay = computed(() => groupDigits(this.points()));

  /** `undefined` until the tabs are loaded. After a failure, the old tabs stay. */
  protected readonly tabs = memberOwned<RewardGroup<MemberReward>[]>();
  private readonly chosenTab = signal(OFFERS_TAB);
  /** The selected tab, or the last one (the offers) if it no longer exists. */
  protected readonly currentTab = computed(() => {
    const headers = (this.tabs() ?? []).map(({ header }) => header);
    const index = headers.indexOf(this.chosenTab());
    // If "300" is gone and two tabs are left, the index is 1. Without tabs it is 0, and not -1.
    return index < 0 ? Math.max(headers.length - 1, 0) : index;
  });
  /**
   * With switchMap, a new load takes the place of one that is still running.
   */
  protected readonly loadingRewards = new PageWork(this.visit, switchMap);
  protected readonly startOrderBusy = new Saving();
  protected readonly slideOptions: SlideOptions = { autoHeight: true };
  private readonly slides = viewChild(SlidesComponent);
  /** The URL's offer, until its tab is selected. */
  private linkedOffer: string | null = null;

  constructor() {
    keepSlide(this.slides, this.currentTab);
  }

  /** Loads the lists at each visit, because the member may have used an offer, or opened a link to a new one. */
  ionViewWillEnter(): void {
    this.visit.begin();
    this.seo.addSeoData(this.route);
    // Emits again if the URL changes while the page is open, so a link to another offer also loads
    // the lists.
    this.visit.follow(combineLatest([this.route.paramMap, this.route.queryParamMap]), ([path, query]) => {
      this.linkedOffer = path.get('offer') ?? query.get('offerParam');
      this.rewardParams.setOfferParams(this.linkedOffer);
      this.updateRewards();
    });
  }

  /** The slides had no size while the page was hidden. */
  ionViewDidEnter(): void {
    this.slides()?.update();
  }

  ionViewWillLeave(): void {
    // The offer is held in a shared service, and would otherwise outlast this page.
    this.rewardParams.setOfferParams(null);
    this.visit.end();
  }

  ngOnDestroy(): void {
    // Covers a page that is removed without the leave hook. After a normal leave, the visit is
    // ended a second time.
    this.visit.end();
  }

  /**
   * Also serves reloads without a refresher. The refresher is completed after a failure too, or
   * its spinner would keep turning.
   */
  updateRewards(refresher?: { complete(): unknown }): void {
    this.loadingRewards.begin(() => this.load().finally(() => refresher?.complete()));
  }

  protected switchTab(index: number): void {
    // An index without a tab selects the offers.
    this.chosenTab.set(this.tabs()?.[index]?.header ?? OFFERS_TAB);
  }

  protected isRewardGroup({ header }: RewardGroup<MemberReward>): boolean {
    // "150" is a price, but "Offers" gives NaN and so false.
    return !!parseInt(header, 10);
  }

  protected isRewardLocked({ header }: RewardGroup<MemberReward>): boolean {
    // A balance equal to the price is enough: 150 points unlock "150". The header "Offers" becomes
    // NaN, which no number is less than, so that tab is never locked.
    return this.loyaltyPoints() < Number(header);
  }

  protected idOf(reward: MemberReward): string {
    // The two kinds of reward carry their ids in different fields; the cast is needed because the
    // second field isn't on both types.
    return String(reward.redeemable_id ?? (reward as PunchhReward).reward_id);
  }

  protected startNewOrder(): void {
    void this.startOrderBusy.run(() => this.orderFlow.startNewOrder());
  }

  protected logLearnMoreEvent(): void {
    const event = { event: 'reward_dashboard_learn_more_select', category: 'reward_dashboard_learn_more' };
    this.trackedEvents.genericEvent(new GenericTrackingEvent({ ...event, action: 'select', params: {} }));
  }

  private async load(): Promise<void> {
    // Waits for both requests, so that new tabs don't appear before the points that unlock them.
    // If the groups fail, the whole load fails: the tabs and the linked offer stay as they were,
    // and the wallet isn't loaded.
    const [tabs] = await Promise.all([
      this.session.ifSameSession(
        () => this.helper.createGroups(),
        (groups) => groups,
      ),
      // After a failure, the points stay as they were.
      this.actions.getPunchhUser(null, RELOAD).catch(() => undefined),
    ]);
    // Without a result nothing changes, and the linked offer is kept for the next load.
    if (!tabs) return;
    this.tabs.set(tabs);
    // A link to the keyword of a reward that costs 300 selects the tab "300"; an unknown keyword
    // selects the offers.
    if (this.linkedOffer) this.chosenTab.set(tabOfReward(this.linkedOffer, tabs));
    // Used only once, or a later reload would pull the member back from a tab they chose since.
    this.linkedOffer = null;
    // Load the wallet last, because it depends on the balance.
    await this.actions.getWalletRewards();
  }
}
