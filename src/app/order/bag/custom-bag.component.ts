import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  afterRenderEffect,
  effect,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomDefaultProductCardComponent } from '../../shared/custom-default-product-card.component';
import { CustomTimeSelectionComponent } from '../../shared/custom-time-selection.component';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { NoticeComponent } from '../../shared/notice.component';
import { PagerComponent } from '../../shared/pager.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { OrderPlaceComponent } from '../order-place.component';
import { AppliedRewardStarCostPipe } from './applied-reward-star-cost.pipe';
import { BagRewardsComponent } from './bag-rewards.component';
import { CommaSeparatedPipe } from './comma-separated.pipe';
import { CustomBagRewardsBase } from './custom-bag-rewards.base';
import { CustomTipComponent } from './custom-tip.component';
import { HideDineInForWebPipe } from './hide-dine-in-for-web.pipe';
import { RewardCostToastComponent } from './reward-cost-toast.component';

/** The bag: what is ordered, how and when it is handed over, and what it costs. */
@Component({
  selector: 'app-custom-bag',
  templateUrl: './custom-bag.component.html',
  styleUrl: './custom-bag.component.css',
  imports: [
    AppliedRewardStarCostPipe,
    BagRewardsComponent,
    BusyDirective,
    CommaSeparatedPipe,
    CostSummaryComponent,
    CustomBasketCardComponent,
    CustomDefaultProductCardComponent,
    CustomFooterComponent,
    CustomLoyaltySignupCardComponent,
    CustomTimeSelectionComponent,
    CustomTipComponent,
    Ga4EventDirective,
    HideDineInForWebPipe,
    IonContent,
    NgTemplateOutlet,
    NoticeComponent,
    OrderPlaceComponent,
    PagerComponent,
    RewardCostToastComponent,
    RouterLink,
    SlidesComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomBagComponent extends CustomBagRewardsBase {
  private readonly emptyNote = viewChild<string, ElementRef<HTMLElement>>('empty', { read: ElementRef });
  private readonly suggestions = viewChild<string, ElementRef<HTMLElement>>('slides', { read: ElementRef });

  constructor() {
    super();
    let wasFilled = false;
    afterRenderEffect(() => {
      // The last line has taken the focus with it, and the guest may be far down the page.
      if (wasFilled) this.emptyNote()?.nativeElement.focus();
      wasFilled = !!this.basket()?.products.length;
    });
    const injector = inject(Injector);
    effect(() => {
      this.crosssells();
      const slides = untracked(this.suggestions)?.nativeElement;
      if (!slides?.contains(document.activeElement)) return;
      // What was added is no suggestion any more, and its button goes with it.
      const stay = () => slides.contains(document.activeElement) || slides.focus({ preventScroll: true });
      afterNextRender(stay, { injector });
    });
  }

  protected productLink(product: Product, { slug }: Restaurant): string[] {
    const category = this.bagService.getMenuProduct(product)?.category_slug ?? product.category_slug;
    return ['/location', slug, 'menu', category!, product.slug];
  }

  /** The rewards stand further down on the page. */
  protected scrollToRewards(): void {
    document.getElementById('rewards-bag-swiper')?.scrollIntoView({ block: 'center' });
  }
}
