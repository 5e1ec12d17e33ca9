import { Component, OnInit, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Category } from '../../../core/models/category.model';
import { Menu } from '../../../core/models/menu.model';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { modalCloser } from '../../../core/shell/modal-closer';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { ProductImpressionEvent } from '../../../core/state/event.models';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { CustomDefaultProductCardComponent } from '../../shared/custom-default-product-card.component';

/** Suggests products that the guest may have forgotten. */
@Component({
  selector: 'app-disruptive-upsell',
  templateUrl: './disruptive-upsell.component.html',
  styleUrl: './disruptive-upsell.component.css',
  imports: [CloseButtonComponent, CustomDefaultProductCardComponent, TranslatePipe],
})
export class DisruptiveUpsellComponent implements OnInit {
  readonly products = input<Product[]>([]);
  readonly location = input<Restaurant>();
  readonly menu = input<Menu>();

  private readonly events = inject(EventStateActions);
  private readonly close = modalCloser();

  ngOnInit(): void {
    const impressions = this.products().map(
      (categoryProduct, position) => new ProductImpressionEvent({ categoryProduct, position, list: 'upsell' }),
    );
    if (impressions.length) this.events.productImpression(impressions);
  }

  getCategory({ id }: Product): Category | undefined {
    return this.menu()?.categories.find(({ products }) => products.some((product) => product.id === id));
  }

  /** Closes the dialog at the tap on a card. The bag is covered until `loadingPromise` settles. */
  dismissOnAdd(loadingPromise: Promise<unknown>): Promise<void> {
    return this.dismissModal({ loadingPromise });
  }

  dismissModal(value?: unknown): Promise<void> {
    return this.close(value);
  }

  protected linkTo(product: Product): string[] {
    const category = this.getCategory(product)?.slug ?? product.category_slug ?? '';
    return ['/location', this.location()?.slug ?? '', 'menu', category, product.slug];
  }
}
