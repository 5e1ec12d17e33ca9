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
import { CoreEnvironment } from '../settings/core-environment';
import { modalCloser } from '../shell/modal-closer';
import { PopoverService } from '../shell/popover.service';
import { stayCheck } from '../shell/stay-check';
import { AddMethod } from '../state/add-method';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { AvailabilityService } from './availability.service';
import { metadataJson } from './metadata-json';
import { Obstacle, obstacleTo } from './obstacle';
import { offerRoute, readOffer } from './offer-route';
import { PdpFormType } from './pdp';
import { PdpService } from './pdp.service';
import { ProductDetailOptionsBase } from './product-detail-options.base';
import { repeatedAdd } from './repeated-add';

/** A mark of a product, such as its roast. */
export interface ProductMark {
  key?: string;
  value?: string;
}

const CHECK_EVERY = 1000;
const logger = new Logger('ProductDetailBase');

/**
 * What all layouts of a product page share: what the page tells them, whether the product can be had, and its way into the
 * bag.
 */
@Directive()
export abstract class ProductDetailBase extends ProductDetailOptionsBase {
  /** The component stands in a modal of its own. */
  readonly modalView = input(false);
  readonly selectedLocation = input.required<Restaurant>();
  readonly selectedMenu = input.required<Menu>();
  readonly selectedCategory = input<Category | null>();
  readonly categoryProduct = input.required<Product>();
  /** What the product costs as it is configured, times its quantity. */
  readonly cost = input(0);
  /** The calories of one item. */
  readonly baseCalories = input(0);
  readonly maxCalories = input(0);
  /** The line of the bag that is edited; null for a new item. */
  readonly basketProduct = model<BasketProduct | null>(null);
  readonly formType = input<PdpFormType>(PdpFormType.DEFAULT);
  readonly analyticsAddSource = input(AddMethod.PDP);

  readonly basket = toSignal(inject(AppStateSelectors).basket, { requireSync: true });
  readonly showDescription = signal(true);
  /** The add that is under way. */
  readonly addToBasketBusy = signal<Promise<void> | null>(null);

  /** Back to where the product was found. */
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

  /** Null when the product can be had now. */
  obstacle(): Obstacle | null {
    return obstacleTo(this.categoryProduct(), this.basket(), this.available());
  }

  isAvailable(): boolean {
    return !this.obstacle();
  }

  /** Also without a basket: when the last one has ended, the first item begins a new one. */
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

  /** Adds once, also when the guest taps again while the page is closing: the next add is possible after the page was left. */
  addToBag(): void {
    if (this.addToBasketBusy() || !this.canAddUpdate()) return;
    const left = new Promise((resolve) => {
      this.host.closest('.ion-page')?.addEventListener('ionViewDidLeave', resolve, { once: true });
    });
    const allowNext = () => this.addToBasketBusy.set(null);
    this.addToBasketBusy.set(this.add().then((isLeaving) => void (isLeaving ? left.then(allowNext) : allowNext())));
    if (this.modalView()) void this.dismissModal();
  }

  async dismissModal(data?: unknown): Promise<void> {
    await this.closeModal(data);
  }

  /** For an element inside the options. */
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

  /** A mark in the product's metadata, alone or as the first of a list. */
  showIcon(key: string): ProductMark | null {
    const found = metadataJson(metadataValue(this.categoryProduct(), key), logger);
    return ([found].flat()[0] as ProductMark | undefined) ?? null;
  }

  /** Where the guest goes once the product is in the bag. */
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
      this.leaveWordForMenu(name);
      await this.router.navigate(this.menuLink());
    }
  }

  /** The menu page tells that the product is in the bag. */
  protected leaveWordForMenu(name: string): void {
    this.availability.lastItemAdded = name;
  }

  protected async sendToBag(): Promise<void> {
    await this.addLines(this.productForm(), this.lineCount, { addMethod: this.analyticsAddSource() });
  }

  /** Some offers take two of the same. */
  protected get lineCount(): number {
    return !this.modalView() && !this.basketProduct() && this.offer.addAmount > 1 ? 2 : 1;
  }

  protected checkAvailability(): Promise<boolean> {
    return this.availability.itemAvailableNow(this.selectedLocation(), this.categoryProduct());
  }

  /** What the address of the page says. A modal lies over a page whose address is not its own. */
  private get offer() {
    return readOffer(this.route.snapshot.queryParamMap);
  }

  /** Returns whether the guest leaves the page or the modal. */
  private async add(): Promise<boolean> {
    const isEdited = !!this.basketProduct();
    const isHere = stayCheck(this.router);
    try {
      await this.sendToBag();
    } catch (failure) {
      // The page stays as it is, with all that was chosen.
      if (isEdited && this.lineIsGone()) this.basketProduct.set((this.productForm().basketProduct = null));
      void tellGuest(this.actions, { failure, ionAlert: true });
      return false;
    }
    if (isHere()) await this.routeUser(isEdited);
    return this.modalView() || !isHere();
  }

  /** The edited line has left the bag, as in another window. A basket from storage can't tell before it is read. */
  private lineIsGone(): boolean {
    const basket = this.basket();
    const isKnown = !basket?.isEmpty() || !basket.isFilled();
    return isKnown && !basket?.products.some(({ id }) => id === this.basketProduct()?.id);
  }

  /** Nothing is to be drawn while the answer stays the same. */
  private watchAvailability(): void {
    this.zone.runOutsideAngular(() => {
      void this.runAvailabilityCheck();
      const timer = setInterval(() => void this.runAvailabilityCheck(), CHECK_EVERY);
      this.destroyRef.onDestroy(() => clearInterval(timer));
    });
  }
}
