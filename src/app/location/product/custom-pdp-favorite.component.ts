/*
 * Keeps a heart in step with both the saved list and the options chosen in the form. After either
 * of them emits, the current configuration is looked up in the saved list, and the result decides
 * how the heart is filled, what its label says and whether a tap deletes the found item or saves a
 * new one. A tap doesn't set the heart itself: `entry` changes only when one of the two sources
 * emits again. Changes of the form are looked up once they have paused for half a second.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, switchMap } from 'rxjs';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { choicesOf } from '../../../core/product/product-configuration';
import { ProductForm } from '../../../core/product/product-form';
import { Saving } from '../../../core/shell/saving';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { GenericTrackingEvent } from '../../../core/state/event.models';
import { HeartComponent } from '../../shared/heart.component';
import { SavedProductConfiguration, SavedProductService } from '../../shared/saved-products/saved-product.service';
import { CustomProductFormService } from './custom-product-form.service';

/** The heart of a product page. Filled if the member has saved the product with the current options. */
@Component({
  selector: 'app-custom-pdp-favorite',
  template: `
    <app-heart
      [on]="!!entry()"
      [waiting]="saving.isRunning()"
      [label]="label()"
      [disabled]="disabled() && !entry()"
      [float]="true"
      (toggled)="toggle()"
    />
  `,
  imports: [HeartComponent],
})
export class CustomPdpFavoriteComponent {
  readonly product = input.required<Product>();
  readonly form = input.required<ProductForm>();
  readonly location = input.required<Restaurant>();
  /**
   * Blocks only saving. The template ignores it while an entry is found, so a saved product can
   * still be removed.
   */
  readonly disabled = input(false);

  private readonly savedProducts = inject(SavedProductService);
  private readonly actions = inject(AppStateActions);
  private readonly forms = inject(CustomProductFormService);
  private readonly events = inject(EventStateActions);
  protected readonly saving = new Saving();

  /** The saved item with the current options, if there is one. */
  protected readonly entry = toSignal(
    combineLatest([this.savedProducts.getSavedProducts(), this.forms.change$.pipe(debounceTime(500))]).pipe(
      switchMap(([saved]) => this.find(saved).catch(() => null)),
    ),
  );
  protected readonly label = computed(() => (this.entry() ? 'Removed product from saved' : 'Save product'));

  /**
   * The failure is caught inside the function that `saving` runs, so the guest gets a message and
   * `saving` sees a promise that has resolved.
   */
  async toggle(): Promise<void> {
    await this.saving.run(() => this.change().catch((failure) => void tellGuest(this.actions, { failure })));
  }

  /**
   * Reports first, because the reported feature is read from `entry()`, which can change as soon
   * as the saved list does.
   */
  private async change(): Promise<void> {
    this.report();
    const entry = this.entry();
    if (entry) await this.savedProducts.deleteSavedProduct(entry);
    else await this.savedProducts.saveProduct(this.configuration(), this.location());
  }

  private report(): void {
    const params = {
      screen_name: 'pdp',
      feature: `${this.entry() ? 'Remove' : 'Add'} saved product`,
      item: this.product().slug,
      interaction: 'CTA_Click',
    };
    this.events.genericEvent(new GenericTrackingEvent({ event_name: 'save_product', params }));
  }

  /**
   * Reads the form at the moment of the lookup instead of using the value that `change$` emitted,
   * because that one may be incomplete.
   */
  private find(saved: SavedProduct[]): Promise<SavedProduct | null> {
    return this.savedProducts.getSelectedProduct(this.configuration(), saved, this.location());
  }

  /**
   * Used for the lookup as well as for saving, so a product is searched for by the same choices it
   * was saved with.
   */
  private configuration(): SavedProductConfiguration {
    const { modifiers } = this.form().productFormGroup.value;
    return { categoryProduct: this.product(), choices: choicesOf(modifiers) };
  }
}
