import { Component, computed, effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Params, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { map, switchMap } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { MenuArrivalBase } from '../../../core/menu/menu-arrival.base';
import { parseOfferMetadata } from '../../../core/models/offer-metadata';
import { Product } from '../../../core/models/product.model';
import { PunchhReward } from '../../../core/models/punchh.model';
import { obstacleTo } from '../../../core/product/obstacle';
import { PageWork } from '../../../core/shell/page-visit';
import { SeoService } from '../../../core/shell/seo.service';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { memberKey } from '../../../core/state/member';
import { memberOwned } from '../../../core/state/member-owned';
import { CustomAppStateActions } from '../../facade/custom-app-state-actions.service';
import { AnnouncedChangeComponent } from '../../shared/announced-change.component';
import { CustomDefaultProductCardComponent } from '../../shared/custom-default-product-card.component';
import { CustomNutritionalInfoComponent } from '../../shared/custom-nutritional-info.component';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { NoticeComponent } from '../../shared/notice.component';
import { offerProducts } from '../../shared/offers/offer-products';
import { nextOfferStep } from '../../shared/offers/offer-step';
import { PullDownComponent } from '../../shared/pull-down.component';
import { MemberReward, PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { MenuTroubleComponent } from '../menu/menu-trouble.component';
import { offerProgress } from './offer-progress';

/** The page on which a member chooses the items for an offer. Afterwards, the bag opens and applies the offer. */
@Component({
  selector: 'app-custom-select-item-menu-card-grid-layout',
  templateUrl: './custom-select-item-menu-card-grid-layout.component.html',
  styleUrls: ['../menu/product-grid.css', './custom-select-item-menu-card-grid-layout.component.css'],
  imports: [
    AnnouncedChangeComponent,
    CustomDefaultProductCardComponent,
    CustomFooterComponent,
    CustomNutritionalInfoComponent,
    FailedLoadComponent,
    IonContent,
    MenuTroubleComponent,
    NoticeComponent,
    PullDownComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomSelectItemMenuCardGridLayoutComponent extends MenuArrivalBase {
  protected override readonly actions = inject(CustomAppStateActions);
  private readonly helper = inject(PunchhHelperService);
  private readonly session = inject(MemberSession);
  private readonly seo = inject(SeoService);

  /** Identifies the signed-in member. A reloaded record of the same member changes nothing here. */
  protected readonly member = toSignal(this.selectors.authentication.pipe(map(memberKey)));
  /** The URL's offer: `undefined` until it is loaded, `null` if the member doesn't have it. */
  protected readonly reward = memberOwned<MemberReward | null>();
  protected readonly rewardLoad = new PageWork(this.visit, switchMap);
  private readonly offer = computed(() => parseOfferMetadata(this.reward()?.meta_data));

  /** The offer's id for the bag. */
  readonly offerId = computed(() => {
    const reward = this.reward();
    const id = reward instanceof PunchhReward ? reward.reward_id : reward?.redeemable_id;
    return id ? String(id) : '';
  });
  /** The offer's primary products; `null` until offer and menu are loaded. */
  readonly productsList = computed<Product[] | null>(() => {
    const [menu, offer] = [this.selectedMenu(), this.offer()];
    if (!menu || !this.reward()) return null;
    return offer ? offerProducts(offer, menu).primary : [];
  });
  readonly progress = computed(() => {
    const [products, offer, basket] = [this.productsList(), this.offer(), this.basket()];
    return products && offer && basket ? offerProgress(offer, products, basket) : null;
  });
  protected readonly steps = computed(() => Array.from({ length: this.progress()?.max ?? 0 }, (_, index) => index));

  readonly applyOffer = computed(() => !!this.queryParams()['applyOffer']);
  readonly addAmount = computed(() => Number(this.queryParams()['addAmount']));
  readonly overrideDefault = computed<string | undefined>(() => this.queryParams()['overrideDefault']);
  /**
   * How many items the member must still choose; `NaN` if the offer has no such number. The basket has priority,
   * because the URL may be old after Back.
   */
  readonly selectAmount = computed(() => {
    const asked = Number(this.queryParams()['selectAmount']);
    const [menu, offer, basket] = [this.selectedMenu(), this.offer(), this.basket()];
    const step = menu && offer && basket && nextOfferStep({ label: '', meta_data: offer }, menu, basket);
    if (!step) return asked;
    if (step.kind === 'pick') return step.params.selectAmount ?? asked;
    return step.kind === 'apply' ? Math.min(asked, 1) : asked;
  });

  protected readonly heading = computed(() => {
    const progress = this.progress();
    if (progress) {
      const { max, takesFewer, selected, left } = progress;
      return `Select ${takesFewer ? 'up to ' : ''}${left} items (${selected}/${max} chosen) and “Apply Offer” when finished`;
    }
    const amount = this.selectAmount();
    const step = amount > 1 ? 'select_first_item' : amount === 1 ? 'select_second_item' : 'select_item';
    return this.text(`Loyalty.Select_Item_Page.${step}`);
  });

  protected readonly cards = computed(() =>
    (this.productsList() ?? []).map((product) => ({
      product,
      link: ['/location', this.selectedLocation()?.slug ?? '', 'menu', product.category_slug ?? '', product.slug],
      isUnavailable: !!obstacleTo(product, this.basket()),
    })),
  );
  protected readonly cardParams = computed<Params | null>(() => {
    if (!this.applyOffer()) return null;
    return {
      offerId: this.offerId(),
      selectAmount: this.selectAmount(),
      addAmount: this.addAmount(),
      bundle: this.queryParams()['bundle'] ?? '',
      overrideDefault: this.overrideDefault(),
    };
  });

  constructor() {
    super();
    effect(() => {
      if (this.visitCount() && this.member() && this.reward() === undefined) untracked(() => this.loadReward());
    });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.seo.addSeoData(this.route);
  }

  async handleRefresh(refresher: { complete(): unknown }): Promise<void> {
    await this.reload({ ...this.routeParams() });
    refresher.complete();
  }

  /** The bag applies the offer in its URL. */
  protected returnToBag(): void {
    void this.router.navigate(['/order', 'my-bag', this.offerId()]);
  }

  protected loadReward(): void {
    const read = () => this.helper.getRewardById(this.routeParams()['offerId']);
    this.rewardLoad.begin(() => this.session.ifSameSession(read, (reward) => this.reward.set(reward ?? null)));
  }

  protected override async fetchRestaurant(slug: string): Promise<void> {
    await this.actions.localGetLocation(slug);
  }
}
