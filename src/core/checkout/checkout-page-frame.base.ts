import { ChangeDetectorRef, Directive, OnDestroy, SecurityContext, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, NonNullableFormBuilder, ValidatorFn, Validators } from '@angular/forms';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';
import { ActivatedRoute, Router } from '@angular/router';
import { BehaviorSubject, EMPTY, Subscription, catchError, filter, from, of, switchMap } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { TipService } from '../bag/tip.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { OrderChoices } from '../restaurant-choice/order-choices.service';
import { Basket } from '../models/basket.model';
import { BillingScheme } from '../models/billing.model';
import { ContactDetails } from '../models/contact.model';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { NativeShellService } from '../shell/native-shell.service';
import { PageLeft, PageVisit } from '../shell/page-visit';
import { renderNow } from '../shell/render-now';
import { SeoService } from '../shell/seo.service';
import { waitTimeLabel } from '../shell/wait-time-label';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { isConfirmationDue } from '../state/remembered-order';
import { invalidCharValidator } from '../util/form.validators';
import { Logger } from '../util/logger.service';
import { toFixedNumber } from '../util/number';
import { orderingFailure } from '../util/ordering-failure';
import { PhoneFormatter } from '../util/phone-formatter.service';
import { ApplePayServiceDIToken } from './apple-pay';
import { PaymentChange, PaymentContainer, PaymentType } from './payment-container.model';
import type { PaymentMethodBase } from './payment-method.base';
import { hasCardFields, isSamePayment, offeredSchemes, tilesOf } from './payment-offer';

type Text = FormControl<string>;
type Flag = FormControl<boolean>;
export type CheckoutForm = FormGroup<{
  firstName: Text;
  lastName: Text;
  email: Text;
  phone: Text;
  save: Flag;
  guestoptin: Flag;
}>;
export type DispatchForm = FormGroup<{ building: Text; specialInstructions: Text }>;
export type ContactRules = Record<'firstName' | 'lastName' | 'email', ValidatorFn[]>;

/** Length of a complete phone number with brackets and spaces. */
const PHONE_LENGTH = 14;

/**
 * First layer of the checkout: checks the basket, loads the restaurant and the payment methods, and fills in the
 * guest's known data.
 */
@Directive()
export abstract class CheckoutPageFrameBase implements OnDestroy {
  readonly environment = CoreEnvironment;
  readonly specialInstructionsLength: number = 128;
  readonly buildingInstructionsLength: number = 128;

  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly ordering = inject(OloOrderingService);
  protected readonly applePay = inject(ApplePayServiceDIToken);
  protected readonly tips = inject(TipService);
  protected readonly router = inject(Router);
  protected readonly nativeShell = inject(NativeShellService);
  protected readonly text = texts();
  protected readonly forms = inject(NonNullableFormBuilder);
  protected readonly logger = new Logger('CheckoutPage');
  protected readonly visit = new PageVisit();
  private readonly choices = inject(OrderChoices);
  private readonly phones = inject(PhoneFormatter);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly render = renderNow();

  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  readonly contactDetails = signal<ContactDetails | null>(null);
  readonly checkoutForm = signal<CheckoutForm | null>(null);
  /** Only for deliveries. */
  readonly dispatchForm = signal<DispatchForm | null>(null);
  readonly basket = signal<Basket | null>(null);
  readonly selectedLocation = signal<Restaurant | null>(null);
  readonly selectedMenu = signal<Menu | null>(null);
  readonly billingSchemes = signal<BillingScheme[]>([]);
  /** Why the basket can't be ordered, or why the page failed to load. */
  readonly validateError = signal<unknown>(null);
  /** What the shown payment methods were loaded for: see `purchaseKey`. `null` while they are loading. */
  private readonly loadedFor = signal<string | null>(null);
  readonly loaded = computed(() => !!this.loadedFor());
  readonly error = signal<string | null>(null);
  readonly softKeyboardVisible = signal(false);
  /** URL that collects data about the device; `null` if there is none (yet). */
  readonly kountSessionUrl = signal<SafeResourceUrl | null>(null);
  readonly waitTimeLabel = computed(() => {
    const basket = this.basket();
    return basket && waitTimeLabel(basket);
  });

  /** One entry per tile, in the order on the screen. The tiles use the same array. */
  paymentContainers: PaymentContainer[] = [];
  private changeStreams = newChangeStreams();
  private following?: Subscription;
  /** Id and profile of the member in the contact form; `null` for a guest. */
  private formOwner?: string | null;

  protected abstract openConfirmation(): Promise<unknown>;

  constructor() {
    this.tips.watchBasket();
  }

  ionViewWillEnter(): void {
    this.visit.begin();
    // Show the page as loading, because it has no payment methods yet.
    this.loadedFor.set(null);
    this.billingSchemes.set([]);
    this.resetContainers();
    this.dispatchForm.set(null);
    this.seo.addSeoData(this.route);
    this.visit.follow(this.selectors.kountSessionId, (id) => this.kountSessionUrl.set(this.kountAddress(id)));
    this.visit.follow(this.nativeShell.keyboardOpen, (isOpen) => this.softKeyboardVisible.set(isOpen));
    if (this.leaveWithoutOrder(this.state().basket)) return;
    this.followMember();
    void this.runBasketValidation();
  }

  ionViewWillLeave(): void {
    this.teardown();
  }

  ngOnDestroy(): void {
    this.teardown();
  }

  /** Checks the basket, unless the bag has just done so. Then loads the page's data. */
  async runBasketValidation(): Promise<void> {
    const { basketWasValidated, redirect, basket } = this.state();
    const isChecked = basketWasValidated && !!redirect?.includes('my-bag');
    this.validateError.set(null);
    try {
      // A guest may return here from the finder before their choice is made.
      await this.visit.until(this.choices.settled());
      await this.visit.until(this.actions.validateBasket(!isChecked));
    } catch (refusal) {
      if (refusal instanceof PageLeft) return;
      // The basket may have been ordered meanwhile, for example in another tab.
      const isOrdered = basket?.id === this.state().lastSessionOrder?.basket?.id;
      return isOrdered ? void this.openConfirmation() : this.onValidationError(refusal);
    }
    try {
      await this.load();
    } catch (failure) {
      if (!(failure instanceof PageLeft)) this.onLoadingError(failure);
    }
  }

  payInStoreMeetsRequirements({ type }: BillingScheme): boolean {
    if (type !== PaymentType.PayInStore) return true;
    const basket = this.basket();
    const most = this.selectedLocation()?.maximumpayinstoreorder ?? 0;
    return !CoreEnvironment.isKiosk && !(basket?.isPickup() && most > 0 && basket.subtotal > most);
  }

  private takesNew(scheme: BillingScheme): boolean {
    if (scheme.type === PaymentType.CreditCard) return hasCardFields(CoreEnvironment);
    return this.payInStoreMeetsRequirements(scheme);
  }

  getValidBillingSchemes(schemes: BillingScheme[]): BillingScheme[] {
    const hasApplePay = this.applePay.isAvailableForIOS() || this.applePay.isAvailableForWEB();
    return offeredSchemes(schemes, CoreEnvironment, hasApplePay);
  }

  /** Creates the tiles for the basket's restaurant. Keeps the guest's choice if this restaurant accepts it. */
  async initBillingSchemes(): Promise<void> {
    const chosen = this.tiles().filter(({ isSelected }) => isSelected);
    this.resetContainers();
    const schemes = await this.visit.until(this.ordering.getBillingSchemes(this.state().basket!));
    this.billingSchemes.set(this.getValidBillingSchemes(schemes));
    this.paymentContainers = this.billingSchemes().flatMap((scheme) => tilesOf(scheme, this.takesNew(scheme)));
    // Create all tiles before one is selected.
    this.changes.detectChanges();
    this.setDefaultPayment(chosen);
  }

  /**
   * Selects the payments that are equal to `chosen`, or else the member's default payment. If there is neither,
   * selects the first visible one, unless `addCreditCardViaButton` is set.
   */
  setDefaultPayment(chosen: PaymentMethodBase[] = []): void {
    const tiles = this.tiles().filter(({ paymentForm }) => paymentForm);
    const again = tiles.filter((tile) => chosen.some((before) => isSamePayment(before, tile)));
    const defaults = tiles.filter(({ billingSchemeAccount }) => billingSchemeAccount?.isdefault);
    (again.length ? again : defaults).forEach((tile) => tile.select());
    if (!CoreEnvironment.addCreditCardViaButton && !tiles.some(({ isSelected }) => isSelected)) tiles[0]?.select();
  }

  resetContainers(): void {
    this.error.set(null);
    this.validateError.set(null);
    this.paymentContainers = [];
    this.changeStreams = newChangeStreams();
  }

  added(): BehaviorSubject<PaymentChange> {
    return this.changeStreams.added;
  }

  selected(): BehaviorSubject<PaymentChange> {
    return this.changeStreams.selected;
  }

  deleted(): BehaviorSubject<PaymentChange> {
    return this.changeStreams.deleted;
  }

  addedMethod(tile: PaymentMethodBase): void {
    this.publish(this.added(), tile);
  }

  selectedMethod(tile: PaymentMethodBase): void {
    this.publish(this.selected(), tile);
  }

  deletedMethod(tile: PaymentMethodBase): void {
    this.takeOff(tile);
  }

  /** The total minus the selected payments; negative if they are too high, `undefined` without a basket. */
  getRemainingBalance(): number | undefined {
    const chosen = this.tiles().filter(({ isSelected, paymentForm }) => isSelected && paymentForm);
    const paid = chosen.reduce((sum, tile) => sum + tile.getAmount(), 0);
    const total = this.basket()?.total;
    return total === undefined ? undefined : toFixedNumber(total - toFixedNumber(paid, 2), 2);
  }

  /** Adds a tile for another payment of this type, if the existing ones are complete. */
  async addPaymentMethod(type: string, name?: string): Promise<void> {
    const checks = this.tiles().map((tile) => tile.valid(true, type).finally(() => tile.resetCaptcha()));
    try {
      await Promise.all(checks);
    } catch (refusal) {
      // Log only the message, because the failure may contain card data.
      this.logger.error('A payment is not filled in yet', orderingFailure(refusal).message);
      return;
    }
    const billingScheme = this.billingSchemes().find(
      (scheme) => scheme.type === type && (!name || scheme.name === name),
    );
    if (!billingScheme) return;
    this.paymentContainers.push(new PaymentContainer({ type, billingScheme, selected: true, added: true }));
  }

  supportsGiftCard(): BillingScheme | undefined {
    return this.billingSchemes().find(({ type }) => type === PaymentType.GiftCard);
  }

  /** Updates the saved cards if one is selected, because another tab may have removed or used it meanwhile. */
  protected async renewAccounts(): Promise<void> {
    const saved = this.tiles().filter((tile) => tile.isSavedPaymentMethod());
    if (!saved.some(({ isSelected }) => isSelected)) return;
    const schemes = await this.visit.until(this.ordering.getBillingSchemes(this.state().basket!, true));
    const accounts = schemes.flatMap((scheme) => tilesOf(scheme, false)).map((tile) => tile.billingSchemeAccount!);
    for (const tile of saved) {
      const now = accounts.find(({ accountid }) => accountid === tile.billingSchemeAccount?.accountid);
      if (now) tile.renew(now);
      else this.takeOff(tile);
    }
  }

  /** Removes the tiles, even from a hidden page, which Angular doesn't update. */
  protected removeTiles(): void {
    this.paymentContainers = [];
    this.changes.detectChanges();
  }

  protected tiles(): PaymentMethodBase[] {
    return this.paymentContainers.flatMap(({ instance }) => instance ?? []);
  }

  /** Brands can use stricter rules. */
  protected contactRules(): ContactRules {
    const name = [Validators.required, invalidCharValidator()];
    return { firstName: name, lastName: name, email: [...name, Validators.email] };
  }

  protected createForm(): CheckoutForm {
    const member = this.authentication();
    const phone = this.phones.format(this.contactDetails()?.contactdetails) ?? '';
    const { firstName, lastName, email } = this.contactRules();
    const phoneRules = [Validators.required, Validators.minLength(PHONE_LENGTH), Validators.maxLength(PHONE_LENGTH)];
    return this.forms.group({
      firstName: [member?.firstname ?? '', firstName],
      lastName: [member?.lastname ?? '', lastName],
      email: [member?.emailaddress ?? '', email],
      phone: [phone, phoneRules],
      save: [false],
      guestoptin: [!member],
    });
  }

  /** Keeps typed instructions, or fills in those of the address. Shows at once if they are invalid. */
  protected createDispatchForm(): void {
    const { building, specialinstructions } = this.state().basket?.deliveryaddress ?? {};
    const typed = this.dispatchForm()?.controls.specialInstructions;
    const text = typed?.dirty ? typed.value : (specialinstructions ?? '');
    const form = this.forms.group({
      building: [building ?? '', Validators.maxLength(this.buildingInstructionsLength)],
      specialInstructions: [text, [Validators.maxLength(this.specialInstructionsLength), ...this.instructionRules()]],
    });
    if (typed?.dirty || form.invalid) form.controls.specialInstructions.markAsDirty();
    this.dispatchForm.set(form);
  }

  protected instructionRules(): ValidatorFn[] {
    return [invalidCharValidator()];
  }

  protected onValidationError(refusal: unknown): void {
    this.validateError.set(refusal);
  }

  protected onLoadingError(failure: unknown): void {
    this.logger.error('The checkout could not be loaded', failure);
    this.validateError.set(failure);
  }

  /** Ends the visit, so that the next visit checks the basket again. */
  protected teardown(): void {
    if (this.visit.isOver()) return;
    this.actions.setBasketWasValidated(false);
    this.visit.end();
  }

  /** If the basket is empty or missing, opens another page and returns `true`. */
  protected leaveWithoutOrder(basket?: Basket | null): boolean {
    if (basket?.isFilled()) return false;
    // The app may have found the basket's order while this page was opening.
    if (!basket && isConfirmationDue(this.state(), () => false)) void this.openConfirmation();
    else void this.router.navigateByUrl(basket ? '/order/my-bag' : '/', { replaceUrl: true });
    return true;
  }

  protected followBasket(basket?: Basket | null): void {
    this.basket.set(basket ?? null);
  }

  /** Creates the contact form. Replaces it if the member or their profile changes, but not after a token refresh. */
  private followMember(): void {
    const others = this.selectors.authentication.pipe(
      filter((user) => ownerOf(user) !== this.formOwner),
      switchMap((user) => {
        this.contactDetails.set(null);
        // After a failure, keep the form. If the token was refused, the sign-out makes `authentication` emit again.
        return user ? from(this.actions.getContactDetails()).pipe(catchError(() => EMPTY)) : of(null);
      }),
    );
    this.visit.follow(others, (answer) => {
      this.contactDetails.set(answer?.payload ?? null);
      this.formOwner = ownerOf(this.state().authentication);
      this.checkoutForm.set(this.createForm());
    });
  }

  private async load(): Promise<void> {
    // A second run replaces the subscription.
    this.following?.unsubscribe();
    this.following = this.visit.during(this.selectors.basket).subscribe((basket) => this.followBasket(basket));
    const basket = this.state().basket!;
    const location = basket.restaurant ?? (await this.visit.until(this.actions.findLocation(basket.vendorid)));
    if (!location) throw new Error('Failed to load location information.');
    this.selectedLocation.set(location);
    void this.loadMenu(location);
    if (basket.isDelivery()) this.createDispatchForm();
    else this.dispatchForm.set(null);
    const purchase = purchaseKey(basket, this.authentication());
    // New tiles would lose a card that the guest has typed.
    if (this.loadedFor() === purchase) return;
    this.loadedFor.set(null);
    await this.initBillingSchemes();
    this.loadedFor.set(purchase);
    this.render();
  }

  private async loadMenu(location: Restaurant): Promise<void> {
    const menu = location.menu ?? (await this.actions.getMenu(location).catch(() => null))?.payload;
    this.selectedMenu.set(menu ?? null);
  }

  private takeOff(tile: PaymentMethodBase): void {
    const index = this.paymentContainers.findIndex(({ instance }) => instance === tile);
    if (index >= 0) this.paymentContainers.splice(index, 1);
    this.publish(this.deleted(), tile);
  }

  private publish(stream: BehaviorSubject<PaymentChange>, tile: PaymentMethodBase): void {
    stream.next(
      new PaymentChange(
        tile,
        this.paymentContainers.map(({ instance }) => instance),
      ),
    );
  }

  private kountAddress(sessionId: string | null): SafeResourceUrl | null {
    const { kountDeviceIdUrl } = CoreEnvironment;
    if (!sessionId || !kountDeviceIdUrl) return null;
    const address = this.sanitizer.sanitize(SecurityContext.URL, kountDeviceIdUrl + sessionId);
    return this.sanitizer.bypassSecurityTrustResourceUrl(address ?? '');
  }
}

function newChangeStreams(): Record<'added' | 'selected' | 'deleted', BehaviorSubject<PaymentChange>> {
  const stream = () => new BehaviorSubject(new PaymentChange());
  return { added: stream(), selected: stream(), deleted: stream() };
}

/** Joins everything that the payment methods depend on. Only ASAP orders can be prepaid. */
function purchaseKey(basket: Basket, user?: User | null): string {
  const canBePrepaid = !!CoreEnvironment.prepaidProvider && basket.inASAPMode();
  return [basket.id, basket.vendorid, user?.userguid, canBePrepaid].join();
}

function ownerOf(user?: User | null): string | null {
  if (!user) return null;
  const { userguid, firstname, lastname, emailaddress, phone } = user;
  return JSON.stringify([userguid, firstname, lastname, emailaddress, phone]);
}
