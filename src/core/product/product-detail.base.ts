import { Directive, ElementRef, NgZone, afterNextRender, computed, inject, input, model, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { Category } from '../models/category.model';
import { metadataValue, pictureAddress } from '../models/menu-metadata';
import { Menu } from '../models/menu.model';
import { MetadataEntry } from '../models/metadata.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { CoreEnvironment } from '../settings/core-environment';
import { modalCloser } from '../shell/modal-closer';
import { PopoverService } from '../shell/popover.service';
import { stayCheck, untilArrived } from '../shell/stay-check';
import { AddMethod } from '../state/add-method';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { metadataJson } from './metadata-json';
import { focusMissingChoice } from './missing-choice';
import { Obstacle, obstacleTo } from './obstacle';
import { offerRoute, readOffer } from './offer-route';
import { PdpFormType } from './pdp';
import { PdpService } from './pdp.service';
import { ProductDetailOptionsBase } from './product-detail-options.base';
import { repeatedAdd } from './repeated-add';

/** A property from the metadata, such as the roast. */
export interface ProductMark {
  key?: string;
  value?: string;
}

const CHECK_EVERY = 1000;
const logger = new Logger('ProductDetailBase');

/** The common part of all product layouts: their inputs, the product's availability, and its addition to the bag. */
@Directive()
export abstract class ProductDetailBase extends ProductDetailOptionsBase {
  /** Whether the component is in its own modal. */
  readonly modalView = input(false);
  readonly selectedLocation = input.required<Restaurant>();
  readonly selectedMenu = input.required<Menu>();
  readonly selectedCategory = input<Category | null>();
  readonly categoryProduct = input.required<Product>();
  /** The price of the configured product, times the quantity. */
  readonly cost = input(0);
  /** The calories of one item. */
  readonly baseCalories = input(0);
  readonly maxCalories = input(0);
  /** The edited line of the bag; `null` for a new item. */
  readonly basketProduct = model<BasketProduct | null>(null);
  readonly formType = input<PdpFormType>(PdpFormType.DEFAULT);
  readonly analyticsAddSource = input(AddMethod.PDP);

  readonly basket = toSignal(inject(AppStateSelectors).basket, { requireSync: true });
  readonly showDescription = signal(true);
  /** The latest addition to the bag; `null` as soon as the next one can start. */
  readonly addToBasketBusy = signal<Promise<void> | null>(null);

  /** The route of the menu, with the product's category if it is known. */
  protected readonly menuLink = computed(() => {
    const category = this.selectedCategory()?.slug;
    return ['/location', this.selectedLocation().slug, 'menu', ...(category ? [category] : [])];
  });
  protected readonly actions = inject(AppStateActions);
  protected readonly availability = inject(AvailabilityService);
  protected readonly router = inject(Router);
  protected readonly route = inject(ActivatedRoute);
  protected readonly addLines = repeatedAdd();

  private readonly pdp = inject(PdpService);
  private readonly popovers = inject(PopoverService);
  private readonly closeModal = modalCloser();
  private readonly zone = inject(NgZone);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly available = signal(true);

  constructor() {
    super();
    afterNextRender(() => this.watchAvailability());
  }

  /** Why the product isn't available; `null` if it is. */
  obstacle(): Obstacle | null {
    return obstacleTo(this.categoryProduct(), this.basket(), this.available());
  }

  isAvailable(): boolean {
    return !this.obstacle();
  }

  /** Also true without a basket, because the first item creates a new one. */
  canAddUpdate(): boolean {
    return this.isAvailable() && !this.hasNestedCustomErrors();
  }

  hasNestedCustomErrors(): boolean {
    const form = this.productForm();
    return form.hasNestedCustomErrors(form.productFormGroup);
  }

  async runAvailabilityCheck(): Promise<void> {
    try {
      this.available.set(await this.checkAvailability());
    } catch (failure) {
      logger.error('The availability could not be checked', failure);
    }
  }

  /**
   * Adds the product, or focuses a missing choice. Ignores further taps meanwhile, and after the page has closed until
   * the guest returns.
   */
  addToBag(): void {
    if (this.addToBasketBusy() || !this.isAvailable()) return;
    if (!this.canAddUpdate()) return focusMissingChoice(this.host);
    const reopened = new Promise((resolve) => {
      this.host.closest('.ion-page')?.addEventListener('ionViewWillEnter', resolve, { once: true });
    });
    const isOnPage = stayCheck(this.router);
    const allowNext = async () => {
      await untilArrived(this.router);
      if (this.modalView() || !isOnPage()) await reopened;
      this.addToBasketBusy.set(null);
    };
    this.addToBasketBusy.set(this.add(isOnPage).finally(() => void allowNext()));
    if (this.modalView()) void this.dismissModal();
  }

  async dismissModal(data?: unknown): Promise<void> {
    await this.closeModal(data);
  }

  /** Scrolls to an element inside the options. */
  handleNestedScroll(id: string): void {
    this.scrollToPoint.emit(id);
  }

  findMetadataValue(key: string, metadata?: MetadataEntry[] | null): string | null {
    return this.pdp.findMetadataValue(key, metadata);
  }

  toggleDescription(): void {
    this.showDescription.update((shown) => !shown);
  }

  getProductImage(): string {
    return pictureAddress(this.selectedMenu().imagepath, this.categoryProduct().imagefilename);
  }

  /** Returns a property from the product's metadata, or the first one of a list. */
  showIcon(key: string): ProductMark | null {
    const found = metadataJson(metadataValue(this.categoryProduct(), key), logger);
    return ([found].flat()[0] as ProductMark | undefined) ?? null;
  }

  /** Opens the next page. In a modal, only shows that the product was added or changed. */
  protected async routeUser(isEdited: boolean): Promise<void> {
    const { name } = this.categoryProduct();
    if (this.modalView()) {
      const [title, done] = isEdited ? ['Item Updated', 'updated in'] : ['Item Added', 'added to'];
      return this.popovers.presentPopover(null, title, `${name} has been ${done} your basket.`, '32cart');
    }
    if (CoreEnvironment.redirectToCartAfterAddItem || isEdited) {
      await this.router.navigate(['/order', 'my-bag']);
      return;
    }
    const next = offerRoute(this.offer, this.selectedLocation());
    if (next) {
      await this.router.navigate(next.path, { queryParams: next.queryParams });
    } else {
      this.storeAddedName(name);
      await this.router.navigate(this.menuLink());
    }
  }

  /** Lets the menu page show that the product was added. */
  protected storeAddedName(name: string): void {
    this.availability.lastItemAdded = name;
  }

  protected async sendToBag(): Promise<void> {
    await this.addLines(this.productForm(), this.lineCount, { addMethod: this.analyticsAddSource() });
  }

  /** Some offers add the same item twice. */
  protected get lineCount(): number {
    return !this.modalView() && !this.basketProduct() && this.offer.addAmount > 1 ? 2 : 1;
  }

  protected checkAvailability(): Promise<boolean> {
    return this.availability.itemAvailableNow(this.selectedLocation(), this.categoryProduct());
  }

  /** The offer in the URL. Modals must ignore it, because the URL belongs to the page below. */
  private get offer() {
    return readOffer(this.route.snapshot.queryParamMap);
  }

  private async add(isOnPage: () => boolean): Promise<void> {
    const isEdited = !!this.basketProduct();
    try {
      await this.sendToBag();
    } catch (failure) {
      // If the line was removed meanwhile, the next attempt adds a new one.
      if (isEdited && this.lineIsGone()) this.basketProduct.set((this.productForm().basketProduct = null));
      return void tellGuest(this.actions, { failure, ionAlert: true });
    }
    if (isOnPage()) await this.routeUser(isEdited);
  }

  /**
   * Whether the edited line was removed, for example in another tab. `false` for a basket from storage, which has no
   * lines.
   */
  private lineIsGone(): boolean {
    const basket = this.basket();
    const isKnown = !basket?.isEmpty() || !basket.isFilled();
    return isKnown && !basket?.products.some(({ id }) => id === this.basketProduct()?.id);
  }

  /** Checks outside Angular's zone, because pages only need an update if the availability changes. */
  private watchAvailability(): void {
    this.zone.runOutsideAngular(() => {
      void this.runAvailabilityCheck();
      const timer = setInterval(() => void this.runAvailabilityCheck(), CHECK_EVERY);
      this.destroyRef.onDestroy(() => clearInterval(timer));
    });
  }
}
