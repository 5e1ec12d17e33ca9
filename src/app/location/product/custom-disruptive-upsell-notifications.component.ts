import { Component, ElementRef, computed, inject, input } from '@angular/core';
import { pictureAddress } from '../../../core/models/menu-metadata';
import { ProductUpsell } from '../../../core/models/product.model';
import { modalCloser } from '../../../core/shell/modal-closer';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { price } from '../../../core/util/price';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { FoodTileComponent } from '../../shared/food-tile.component';
import { comboOpener } from './combo-opener';

/** Offers a combo in place of the opened product. */
@Component({
  selector: 'app-custom-disruptive-upsell-notifications',
  templateUrl: './custom-disruptive-upsell-notifications.component.html',
  styles: 'app-food-tile { height: clamp(4rem, 100dvh - 20rem, 10rem); } .note { text-align: left; }',
  imports: [CloseButtonComponent, FoodTileComponent, SvgIconComponent],
})
export class CustomDisruptiveUpsellNotificationsComponent {
  readonly product = input.required<ProductUpsell['product']>();
  /** The URL of the combo's page. */
  readonly linkOut = input('');
  readonly imagePath = input('');
  /** Whether the product is part of an offer, which isn't valid for the combo. */
  readonly offerFlow = input(false);
  readonly header = input('');

  protected readonly price = price;
  protected readonly image = computed(() => this.getProductImage());

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly events = inject(EventStateActions);
  private readonly openCombo = comboOpener();
  private readonly close = modalCloser();

  ionViewDidEnter(): void {
    this.host.querySelector('button')?.focus();
  }

  getProductImage(isMobile = false): string {
    const { imagefilename, categorymobileimagefilename } = this.product();
    return pictureAddress(this.imagePath(), (isMobile && categorymobileimagefilename) || imagefilename);
  }

  async linkToUpsell(): Promise<void> {
    const arrival = this.openCombo(this.product(), this.linkOut());
    this.report('yes please cta', 'Yes Please');
    if (await arrival) await this.close();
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
