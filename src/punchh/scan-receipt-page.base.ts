import { Directive, OnDestroy, inject } from '@angular/core';
import { exhaustMap } from 'rxjs';
import { tellGuest } from '../core/facade/alerts';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { ScreenBrightness } from '../core/native/screen-brightness.adapter';
import { PageVisit, PageWork } from '../core/shell/page-visit';
import { Logger } from '../core/util/logger.service';
import { UtilService } from '../core/util/util.service';
import { PunchhApiService } from './punchh-api.service';

/** Why the loyalty program has refused a receipt or a code, in its own words. */
export interface ClaimRefusal {
  code?: string | string[];
  base?: string[];
}

export function claimRefusal(failure: unknown): ClaimRefusal {
  return (failure as { error?: { errors?: ClaimRefusal } | null } | null)?.error?.errors ?? {};
}

/** Behaviour of a page where a member claims points for a receipt, or an offer for a code; the brand draws it. */
@Directive()
export abstract class ScanReceiptPageBase implements OnDestroy {
  protected readonly actions = inject(AppStateActions);
  protected readonly punchhApi = inject(PunchhApiService);
  protected readonly util = inject(UtilService);
  protected readonly logger = new Logger('ScanReceiptPage');
  private readonly brightness = inject(ScreenBrightness);
  private readonly visit = new PageVisit();
  private currentBrightness?: number;

  /** A claim goes on when she leaves the page, and tells her wherever she is; only the page waits no more. */
  protected readonly claiming = new PageWork(this.visit, exhaustMap);

  async ionViewWillEnter(): Promise<void> {
    this.currentBrightness = (await this.brightness.read()) ?? this.currentBrightness;
  }

  ionViewWillLeave(): void {
    if (this.currentBrightness !== undefined) void this.brightness.set(this.currentBrightness);
    this.visit.end();
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  protected handleErr(failure: unknown): Promise<boolean> {
    const { base } = claimRefusal(failure);
    const text = Array.isArray(base) ? base.join('') : this.util.extractErrorMessage(failure);
    return tellGuest(this.actions, { title: "Sorry Something's Wrong", text, isPlainText: true, button: 'Ok' });
  }

  /** The claim has been accepted by now: whatever fails here doesn't change that. The wallet is made from the balance. */
  protected async readRewardsAnew(): Promise<void> {
    try {
      await this.actions.getPunchhUser();
      await Promise.all([this.actions.getWalletRewards(), this.actions.getPurchasableRewards()]);
    } catch (failure) {
      this.logger.error('The rewards could not be read after a claim', failure);
    }
  }
}
