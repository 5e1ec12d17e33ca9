import { Component, ElementRef, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { EventStateActions } from '../../../core/analytics/event-state/event-state.actions';
import { GenericTrackingEvent, ProductClickedEvent } from '../../../core/analytics/event-state/event.models';
import { Product, ProductUpsell } from '../../../core/models/product.model';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { CoreEnvironment } from '../../../core/settings/core-environment';
import { modalCloser } from '../../../core/shell/modal-closer';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { price } from '../../shared/price-and-calories';

const TRACE = 'user_initiated: Make it a combo on pdp';

/** Offers the combo in place of the product that the guest looks at. */
@Component({
  selector: 'app-custom-disruptive-upsell-notifications',
  templateUrl: './custom-disruptive-upsell-notifications.component.html',
  styles: 'app-food-tile { height: 10rem; } .note { text-align: left; }',
  imports: [FoodTileComponent, SvgIconComponent],
})
export class CustomDisruptiveUpsellNotificationsComponent {
  readonly product = input.required<ProductUpsell['product']>();
  /** The address of the combo's page. */
  readonly linkOut = input('');
  readonly imagePath = input('');
  /** Whether the product was opened for an offer, which the combo would lose. */
  readonly offerFlow = input(false);
  readonly header = input('');

  protected readonly price = price;
  protected readonly image = computed(() => this.getProductImage());

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly router = inject(Router);
  private readonly events = inject(EventStateActions);
  private readonly traces = inject(PerformanceTraces);
  private readonly close = modalCloser();

  ionViewDidEnter(): void {
    this.host.querySelector('button')?.focus();
  }

  getProductImage(isMobile = false): string {
    const { imagefilename, categorymobileimagefilename } = this.product();
    const file = (isMobile && categorymobileimagefilename) || imagefilename;
    return file ? this.imagePath() + file : (CoreEnvironment.emptyProductImage ?? '');
  }

  async linkToUpsell(): Promise<void> {
    const { slug } = this.product().category;
    this.events.productClicked(new ProductClickedEvent({ categoryProduct: new Product(this.product()), list: slug }));
    this.report('yes please cta', 'Yes Please');
    this.events.context(slug);
    this.traces.start(TRACE);
    await this.router.navigateByUrl(this.linkOut()).finally(() => this.traces.stop(TRACE));
    await this.close();
  }

  async closeClick(): Promise<void> {
    this.report('no thanks cta', 'No Thanks');
    await this.close();
  }

  dismissModal(answer: unknown): Promise<void> {
    return this.close(answer);
  }

  private report(action: string, interaction: string): void {
    const params = { feature: 'Make It A Combo Modal', item: this.product().slug, interaction };
    this.events.genericEvent(new GenericTrackingEvent({ event: 'upsell_select', action, params }));
  }
}
