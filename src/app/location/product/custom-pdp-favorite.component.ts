import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, switchMap } from 'rxjs';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Product } from '../../../core/models/product.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { SavedProduct } from '../../../core/models/saved-product.model';
import { choicesOf } from '../../../core/product/product-configuration';
import { ProductForm } from '../../../core/product/product-form';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { SavedProductConfiguration, SavedProductService } from '../../shared/saved-products/saved-product.service';
import { tellFailure } from '../../shared/tell-failure';
import { CustomProductFormService } from './custom-product-form.service';

/** The heart of a product page: filled when the member has kept the product just as it is configured now. */
@Component({
  selector: 'app-custom-pdp-favorite',
  template: `
    <button
      type="button"
      class="icon-btn icon-btn--float heart"
      [attr.aria-label]="label()"
      [title]="label()"
      [disabled]="disabled() && !entry()"
      [ga4Event]="event()"
      (click)="toggle()"
    >
      <svg [type]="entry() ? 'favorite-filled-32' : 'favorite-32'"></svg>
    </button>
  `,
  imports: [Ga4EventDirective, SvgIconComponent],
})
export class CustomPdpFavoriteComponent {
  readonly product = input.required<Product>();
  readonly form = input.required<ProductForm>();
  readonly location = input.required<Restaurant>();
  readonly disabled = input(false);

  private readonly savedProducts = inject(SavedProductService);
  private readonly actions = inject(AppStateActions);
  private readonly forms = inject(CustomProductFormService);

  /** The kept item that equals the product as it stands. */
  protected readonly entry = toSignal(
    combineLatest([this.savedProducts.getSavedProducts(), this.forms.change$.pipe(debounceTime(500))]).pipe(
      switchMap(([saved]) => this.find(saved).catch(() => null)),
    ),
  );
  protected readonly busy = signal(false);
  protected readonly label = computed(() => (this.entry() ? 'Removed product from saved' : 'Save product'));
  protected readonly event = computed(() => ({
    event_name: 'save_product',
    params: {
      screen_name: 'pdp',
      feature: `${this.entry() ? 'Remove' : 'Add'} saved product`,
      item: this.product().slug,
      interaction: 'CTA_Click',
    },
  }));

  async toggle(): Promise<void> {
    if (this.busy()) return;
    const entry = this.entry();
    this.busy.set(true);
    try {
      if (entry) await this.savedProducts.deleteSavedProduct(entry);
      else await this.savedProducts.saveProduct(this.configuration(), this.location());
    } catch (failure) {
      tellFailure(this.actions, failure);
    } finally {
      this.busy.set(false);
    }
  }

  private find(saved: SavedProduct[]): Promise<SavedProduct | null> {
    return this.savedProducts.getSelectedProduct(this.configuration(), saved, this.location());
  }

  private configuration(): SavedProductConfiguration {
    const { modifiers } = this.form().productFormGroup.value;
    return { categoryProduct: this.product(), choices: choicesOf(modifiers) };
  }
}
