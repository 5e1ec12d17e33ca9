/*
 * Ties the loading of loyalty events to the visits of an Ionic page. Entering starts a visit and a
 * load, the load fills `events`, and `history` regroups them whenever they change. Pulling the
 * page down runs the same load through the same `historyBusy`. Leaving or destroying the page ends
 * the visit.
 */
import { Directive, OnDestroy, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { switchMap } from 'rxjs';
import { MemberSession } from '../core/api/member-session.service';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { PunchhHistoryEvent } from '../core/models/punchh.model';
import { PageVisit, PageWork } from '../core/shell/page-visit';
import { SeoService } from '../core/shell/seo.service';
import { memberOwned } from '../core/state/member-owned';
import { LoyaltyHistoryGroup, inMonths } from './loyalty-history-groups';
import { RELOAD } from './punchh-api.service';

/** The member's loyalty events by month, reloaded on each visit. */
@Directive()
export abstract class LoyaltyHistoryPageBase implements OnDestroy {
  protected readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly visit = new PageVisit();

  // Defaults, which a brand can override.
  protected readonly monthName: string = 'MMMM YYYY';
  protected readonly applyCustomEventFilters: (event: PunchhHistoryEvent) => boolean = () => true;

  /** `undefined` until loaded. After a failure, the previous events remain. */
  protected readonly events = memberOwned<PunchhHistoryEvent[]>();
  /**
   * Reads the month format and the filter only when evaluated. By then a subclass has set its own
   * fields, which are initialized after those of this class. By default, an event of 22 December
   * 2026 goes under "December 2026".
   */
  readonly history = computed<LoyaltyHistoryGroup[]>(() =>
    inMonths(this.events() ?? [], { name: this.monthName, isShown: this.applyCustomEventFilters }),
  );
  /**
   * With `switchMap`, a newer load takes the place of one that is still running.
   */
  readonly historyBusy = new PageWork(this.visit, switchMap);

  ionViewWillEnter(): void {
    this.visit.begin();
    this.seo.addSeoData(this.route);
    this.historyBusy.begin(() => this.load());
  }

  ionViewWillLeave(): void {
    this.visit.end();
  }

  ngOnDestroy(): void {
    // Can follow `ionViewWillLeave`, so `end` may run twice for one visit.
    this.visit.end();
  }

  /** Called when the member pulls the page down. */
  doRefresh(refresher?: { complete(): unknown }): void {
    // `finally` also stops the refresher after a failed load.
    this.historyBusy.begin(() => this.load().finally(() => refresher?.complete()));
  }

  protected async fetchLoyaltyHistory(): Promise<void> {
    const read = () => this.actions.getLoyaltyHistory() as Promise<PunchhHistoryEvent[]>;
    await this.session.ifSameSession(read, (events) => this.events.set(events));
  }

  /** Also loads the balance, so that it matches the events. */
  private async load(): Promise<void> {
    // Both requests start together. If one fails, the load fails, but the other still runs to its
    // end.
    await Promise.all([this.fetchLoyaltyHistory(), this.actions.getPunchhUser(null, RELOAD)]);
  }
}
