import { Component, NgZone, OnDestroy, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationEnd, ParamMap, Router, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Observable, Subject, concatMap, filter, interval, map, merge, tap } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { PunchhBalance, PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { Modals } from '../../../core/shell/modals';
import { PageLeft, PageVisit } from '../../../core/shell/page-visit';
import { SeoService } from '../../../core/shell/seo.service';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { memberRecord } from '../../../core/state/member';
import { memberOwned } from '../../../core/state/member-owned';
import { Environment } from '../../settings/environment';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { KeepFocusDirective } from '../../shared/keep-focus.directive';
import { MemberReward, PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { redeemConfirmation } from '../../shared/rewards/redeem-confirmation';
import { showRewardDetails } from '../../shared/rewards/show-reward-details';
import { CountdownTimePipe } from './countdown-time.pipe';
import { codeOfMember } from './member-code';
import { QrCodeComponent } from './qr-code.component';
import { TillCode, countdown, tillCodeOf } from './redemption-countdown';

/** The reward for which the member wants a code. */
interface Wish {
  find: () => Promise<MemberReward | undefined>;
  /** Whether the member has agreed to pay, can be asked now, or has only opened the page. */
  consent: 'given' | 'ask' | 'none';
}

/** The shown reward. Without one, the page shows the member's own code. */
interface Choice {
  reward?: MemberReward;
  /** Missing if there is no valid code. */
  code?: TillCode;
}

/** Shows the code for the till: the member's own, or that of a reward. */
@Component({
  selector: 'app-check-in-store',
  templateUrl: './check-in-store.component.html',
  styleUrl: './check-in-store.component.css',
  imports: [
    BusyDirective,
    CountdownTimePipe,
    FoodTileComponent,
    IonContent,
    KeepFocusDirective,
    QrCodeComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CheckInStoreComponent implements OnDestroy {
  protected readonly environment = Environment;
  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly helper = inject(PunchhHelperService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly seo = inject(SeoService);
  private readonly zone = inject(NgZone);
  private readonly modals = new Modals();
  private readonly visit = new PageVisit();
  private readonly askToRedeem = redeemConfirmation();
  private readonly label = texts('Common.Labels');
  private readonly error = texts('Error');

  private readonly renewals = new Subject<Wish>();
  private readonly now = signal(Date.now());
  private readonly selectors = inject(AppStateSelectors);
  protected readonly memberCode = toSignal(memberRecord(this.selectors).pipe(map(codeOfMember)));
  /** `undefined` until the member's rewards are checked. */
  protected readonly choice = memberOwned<Choice>();
  private readonly query = toSignal(this.route.queryParamMap);
  private readonly loyaltyUser = toSignal(this.selectors.punchhUser);
  /** Whether to reserve space for a reward that is loading, so that the code doesn't move under the scanner. */
  protected readonly isRewardExpected = computed(() => {
    const query = this.query();
    return !this.choice() && (query?.keys.length ? query.has('rewardId') : holdsCode(this.loyaltyUser()?.balance));
  });
  protected readonly regenerating = signal(false);
  protected readonly countdown = computed(
    () => {
      const { reward, code } = this.choice() ?? {};
      if (!reward) return null;
      return code ? countdown(code, this.now()) : ({ phase: 'over', seconds: 0 } as const);
    },
    { equal: (one, other) => one?.phase === other?.phase && one?.seconds === other?.seconds },
  );
  protected readonly hasEnd = computed(() => Number.isFinite(this.countdown()?.seconds));
  protected readonly shownCode = computed(() => {
    const countdown = this.countdown();
    if (!countdown) return this.memberCode();
    return countdown.phase === 'valid' ? this.choice()?.code?.text : null;
  });
  protected readonly price = computed(() => {
    const reward = this.choice()?.reward;
    return reward instanceof PunchhRedeemable ? reward.getPrice() : null;
  });

  ionViewWillEnter(): void {
    this.visit.begin();
    this.seo.addSeoData(this.route);
    this.choice.set(undefined);
    this.zone.runOutsideAngular(() => this.visit.follow(interval(1000), () => this.now.set(Date.now())));
    const addresses = merge(this.route.queryParamMap, this.consents());
    const wishes = merge(addresses.pipe(map((query) => this.wishOf(query))), this.renewals);
    this.visit.follow(wishes.pipe(concatMap((wish) => this.fulfil(wish))), (choice) => {
      this.now.set(Date.now());
      this.choice.set(choice);
      this.regenerating.set(false);
    });
  }

  ionViewWillLeave(): void {
    this.visit.end();
    this.regenerating.set(false);
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  protected regenerateCode(): void {
    const reward = this.choice()?.reward;
    if (!reward || this.regenerating()) return;
    this.regenerating.set(true);
    const id = String(reward instanceof PunchhReward ? reward.reward_id : reward.redeemable_id);
    this.renewals.next({ find: () => this.helper.getRewardById(id), consent: 'ask' });
  }

  /** Shows the member's own code at once. */
  protected removeReward(): void {
    this.choice.set({});
    // A new code that is still being created would show the reward again.
    this.renewals.next({ find: async () => undefined, consent: 'none' });
    const state = { isRemoved: true };
    void this.router.navigate(['/rewards/check-in-store'], { state, replaceUrl: true, onSameUrlNavigation: 'reload' });
  }

  protected rewardDetails(): void {
    const reward = this.choice()?.reward;
    const purchasableReward = reward instanceof PunchhRedeemable ? reward : null;
    const offer = reward instanceof PunchhReward ? reward : null;
    void showRewardDetails(this.modals, { purchasableReward, reward: offer, scanReward: false });
  }

  /** Emits after the member agrees to pay in the reward's details, because `queryParamMap` ignores an equal URL. */
  private consents(): Observable<ParamMap> {
    return this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd && history.state?.redeemNow === true),
      tap(() => this.regenerating.set(true)),
      // The page's own snapshot still has the first URL.
      map(() => this.router.parseUrl(this.router.url).queryParamMap),
    );
  }

  /** Without parameters, the page shows the reward for which there is a code, unless the member has just removed it. */
  private wishOf(query: ParamMap): Wish {
    const consent = consumeConsent() ? 'given' : 'none';
    if (!query.keys.length) {
      const { isRemoved } = history.state ?? {};
      return { find: async () => (isRemoved ? undefined : this.helper.getExistingReward()), consent };
    }
    const id = query.get('rewardId');
    return { find: async () => (id ? this.helper.getRewardById(id) : undefined), consent };
  }

  private async fulfil(wish: Wish): Promise<Choice> {
    try {
      return await this.session.whileSignedIn(() => this.loadChoice(wish));
    } catch (failure) {
      if (failure instanceof PageLeft) return {};
      void tellGuest(this.actions, {
        failure,
        title: this.error('code_temporarily_unavailable_title'),
        text: this.error('code_temporarily_unavailable_body'),
        button: this.label('Okay'),
      });
      return {};
    }
  }

  private async loadChoice({ find, consent }: Wish): Promise<Choice> {
    const reward = await find();
    if (!reward) return {};
    const isOffer = reward instanceof PunchhReward;
    return { reward, code: await (isOffer ? this.createOfferCode(reward) : this.findOrBuyCode(reward, consent)) };
  }

  /** Creates a new code without asking, because offers are free. */
  private async createOfferCode(offer: PunchhReward): Promise<TillCode> {
    try {
      return tillCodeOf(await this.helper.getActiveRedemption(offer), { now: Date.now(), isNew: true });
    } catch (failure) {
      // If only the response was lost, the platform has created the code.
      const offers = await this.helper.getUserOffers().catch(() => []);
      const { redemption_details: known } = offers.find(({ reward_id }) => reward_id === offer.reward_id) ?? offer;
      const code = known && tillCodeOf(known, { now: Date.now() });
      if (!code || countdown(code, Date.now()).phase === 'over') throw failure;
      return code;
    }
  }

  /** A code costs Zivar. So first looks for a paid one, and buys nothing without consent. */
  private async findOrBuyCode(reward: PunchhRedeemable, consent: Wish['consent']): Promise<TillCode | undefined> {
    const unused = await this.loadUnusedCode(reward);
    if (unused || consent === 'none') return unused;
    if (consent === 'ask' && !(await this.visit.until(this.askToRedeem()))) return undefined;
    try {
      return tillCodeOf(await this.helper.getActiveRedemption(reward), { now: Date.now(), isNew: true });
    } catch (failure) {
      // If only the response was lost, the code exists and is paid for.
      const bought = await this.loadUnusedCode(reward);
      if (!bought) throw failure;
      return bought;
    }
  }

  private async loadUnusedCode(reward: PunchhRedeemable): Promise<TillCode | undefined> {
    const unused = await this.helper.getUnusedCode(reward);
    const code = unused && tillCodeOf(unused, { now: Date.now() });
    return code && countdown(code, Date.now()).phase === 'valid' ? code : undefined;
  }
}

function holdsCode(balance?: PunchhBalance | null): boolean {
  return !!(
    balance?.active_redemptions?.length || balance?.rewards?.some(({ redemption_details }) => redemption_details)
  );
}

/**
 * Whether the member has just agreed to pay. The consent is valid once, and is removed from the history before any
 * request, because the router restores the state after a reload and after Back.
 */
function consumeConsent(): boolean {
  if (history.state?.redeemNow !== true) return false;
  history.replaceState({ ...history.state, redeemNow: false }, '');
  return true;
}
