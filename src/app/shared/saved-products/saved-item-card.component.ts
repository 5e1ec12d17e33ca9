/*
 * Shows a saved item and lets the guest remove it or add it to the bag. `order` takes the
 * restaurant from the input or the app state, hands the item to `SavedProductService` and shows a
 * toast if it was added. While that runs, `busy` holds the promise, which blocks a second order.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { Saving } from '../../../core/shell/saving';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { showAddItemToast } from '../add-item-toast';
import { HeartComponent } from '../heart.component';
import { FlatAndFilterSpChoicesPipe } from './flat-and-filter-sp-choices.pipe';
import { SavedProductService } from './saved-product.service';

/** A saved item, which can be added to the bag. */
@Component({
  selector: 'app-saved-item-card',
  templateUrl: './saved-item-card.component.html',
  styleUrl: './saved-item-card.component.css',
  imports: [BusyDirective, Ga4EventDirective, HeartComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SavedItemCardComponent {
  readonly product = input.required<SavedProduct>();
  /**
   * Used for an order only if its menu is loaded; otherwise `order` takes the selected restaurant
   * from the state.
   */
  readonly location = input<Restaurant | null>();
  readonly imagesPaths = input<string | null>();

  protected readonly removal = new Saving();
  protected readonly busy = signal<Promise<unknown> | null>(null);
  /**
   * Instructions are dropped but the options below them stay: "Choose a Side" with "Fries" under
   * it gives just "Fries".
   */
  protected readonly options = computed(() => {
    const choices = new FlatAndFilterSpChoicesPipe().transform(this.product().product.choices);
    return choices.map(({ name }) => name).join(', ');
  });
  protected readonly removeEvent = computed(() => ({
    event_name: 'save_product',
    params: {
      screen_name: 'recent-favorites',
      feature: 'Remove saved product',
      item: this.product().product.name,
      interaction: 'CTA_Click',
    },
  }));

  private readonly savedProducts = inject(SavedProductService);
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly router = inject(Router);

  async remove(product: SavedProduct): Promise<void> {
    // A failure is caught here and shown as an alert, so `removal.run` gets a promise that
    // resolves in that case too.
    await this.removal.run(() =>
      this.savedProducts.deleteSavedProduct(product).catch((failure) => void tellGuest(this.actions, { failure })),
    );
  }

  /** Adds the item. Without a restaurant, opens the finder first, with the item's id in the URL. */
  async order(product: SavedProduct): Promise<void> {
    const restaurant = this.location()?.menu ? this.location() : this.state().selectedLocation;
    if (!restaurant) {
      // The id in the URL keeps track of the item while the guest picks a restaurant; nothing is
      // added yet.
      await this.router.navigate(['/location'], { queryParams: { savedProductId: product.id } });
    } else if (!this.busy()) {
      const adding = this.savedProducts.addToBasketSavedProduct(product, restaurant, restaurant.menu);
      // Set before the first `await`, so a second tap already finds the promise and does nothing.
      this.busy.set(adding);
      try {
        // A falsy result means that the item wasn't added, so no toast appears.
        if (await adding) showAddItemToast(3000);
      } finally {
        // Runs after a failure too; otherwise the card would ignore every later order.
        this.busy.set(null);
      }
    }
  }
}
