/*
 * Runs the app's services for a simulated guest, with page objects in place of rendered pages.
 * `Guest.open` has to come first: it sets up the test module, starts the app and creates `Pages`,
 * which follows the router and keeps a stack of page objects. `visit` and `goBack` then navigate,
 * and `settle` waits until the app is quiet. Dialogs end up in `openDialog`, which notes their
 * text in `told` and agrees after a second. `told`, `given` and `bag` are what a test can compare
 * afterwards.
 */
import { Location } from '@angular/common';
import { HttpBackend } from '@angular/common/http';
import { provideLocationMocks } from '@angular/common/testing';
import { DestroyRef, EnvironmentInjector, createEnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, NavigationEnd, Params, Router, Routes, provideRouter } from '@angular/router';
import type { ModalOptions } from '@ionic/angular';
import { Platform } from '@ionic/angular/platform';
import type { OverlayEventDetail } from '@ionic/core';
import { BehaviorSubject, NEVER, filter, of } from 'rxjs';
import { vi } from 'vitest';
import { StoreLoaderService } from '../../core/facade/store-loader.service';
import { FinderService } from '../../core/locations/finder.service';
import { LocationFinderBase } from '../../core/locations/location-finder.base';
import { MenuArrivalBase } from '../../core/menu/menu-arrival.base';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { HandoffMode } from '../../core/models/basket-mode';
import { BasketProduct } from '../../core/models/basket-product.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { BagMoveService } from '../../core/restaurant-choice/bag-move.service';
import { AlertService } from '../../core/shell/alert.service';
import { BRAND_SCREENS } from '../../core/shell/brand-screens';
import { FreshStartService } from '../../core/shell/fresh-start';
import { closeOnStepBack } from '../../core/shell/modal-closer';
import { ModalController } from '../../core/shell/modal-controller.adapter';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { TestPlatform } from '../../core/util/local-platform-fixture';
import { pause } from '../../core/util/pause';
import { SECOND } from '../../core/util/within';
import { openApp } from '../facade/app-fixture';
import { SimulatedGuest } from '../facade/connection-fixture';
import { CustomAppStateActions } from '../facade/custom-app-state-actions.service';
import { CustomFinderService } from '../location/custom-finder.service';
import { CustomBagMoveService } from '../location/menu/custom-bag-move.service';
import { BAG_TOASTS } from '../shared/add-item-toast';
import { AlertWatcher } from '../shell/alert-watcher.service';
import { BagCheckout } from './bag/bag-checkout';
import type { CustomBagComponent } from './bag/custom-bag.component';

// Simulates a guest who opens pages. The pages are real, but have no elements.

/** Each page needs a moment to load. A constant, because Angular stores each resolver until the end of the tests. */
const ROUTES: Routes = [{ path: '**', children: [], resolve: { code: () => pause(150) } }];

export class FinderPage extends LocationFinderBase {
  /**
   * Offers the inherited attempt to tests, with a list of one restaurant. It runs through
   * `orders.begin` and not directly.
   */
  orderAt(restaurant: Restaurant, mode?: HandoffMode): void {
    this.orders.begin(() => this.basketAttempt([restaurant], null, mode));
  }
}

export class MenuPage extends MenuArrivalBase {
  private readonly facade = TestBed.inject(CustomAppStateActions);

  /**
   * Replaces how the base class gets the restaurant, so that it comes through the app's facade.
   */
  protected override async fetchRestaurant(slug: string): Promise<void> {
    await this.facade.localGetLocation(slug);
  }
}

export class BagPage {
  private readonly checkout = new BagCheckout({
    paused: new BehaviorSubject(false),
    handoff: { keepMode: () => undefined, opensLater: () => false, advice: () => '' },
    initBusyLoader: () => undefined,
    totalMeetsRequirements: () => ({ valid: true }),
    checkDeliveryTimeValidity: () => true,
    customFieldsComplete: () => true,
    trackedLines: () => [],
    authentication: () => null,
    selectedLocation: () => null,
    timePicker: () => undefined,
    scrollToTime: () => undefined,
    checkErrorNumber: () => undefined,
  } as unknown as CustomBagComponent);

  checkOut(): Promise<void> {
    return this.checkout.checkoutClick();
  }
}

type Hook = 'ionViewWillEnter' | 'ionViewWillLeave' | 'ionViewDidLeave';
interface View {
  /** The URL. All categories of a menu share a page. */
  path: string;
  /**
   * A page may lack any of the hooks, so they are called with `?.`.
   */
  page: Partial<Record<Hook, () => void>>;
  /**
   * Receives the new category while the page stays open.
   */
  params: BehaviorSubject<Params>;
  /**
   * Belongs to this page alone. Destroying it ends what the page has tied to its injector.
   */
  injector: EnvironmentInjector;
}

/** The stack of pages, as Ionic keeps it. */
class Pages {
  private readonly views: View[] = [];
  private readonly router = TestBed.inject(Router);

  /**
   * Has to run before the first navigation, or the first page would be missed.
   */
  constructor() {
    const arrivals = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    arrivals.subscribe(() => void this.show(this.router.url));
    TestBed.inject(DestroyRef).onDestroy(() => {
      this.current?.ionViewWillLeave?.();
      for (const { injector } of this.views) injector.destroy();
    });
  }

  /**
   * The last view is the visible one. It is `undefined` before the first navigation has ended.
   */
  get current() {
    return this.views.at(-1)?.page;
  }

  private async show(url: string): Promise<void> {
    // For `/location/oak/menu/sides` the slug is `oak`, the category is `sides` and the path is
    // `/location/oak`.
    const [, , slug, , category] = url.split('/');
    const path = url.split('/menu')[0];
    const old = this.views.at(-1);
    // Another category of the same menu just changes the parameters. No hook is called and the
    // stack stays as it is.
    if (old?.path === path) return old.params.next({ slug, category });
    const known = this.views.findIndex((view) => view.path === path);
    const isReplaced = !!this.router.lastSuccessfulNavigation()?.extras.replaceUrl;
    // Going to a known page removes all pages above it: from the stack A, B, C to A, `known` is 0,
    // and B and C go. A new page removes the last one if the navigation replaces the URL, and
    // otherwise none.
    const removed = known >= 0 ? this.views.splice(known + 1) : isReplaced ? this.views.splice(-1) : [];
    if (known < 0) this.views.push(this.create(path, { slug, category }));
    // `old` may have left the stack by now, but it still gets its hooks. The new page already
    // exists when the old one is told to leave.
    old?.page.ionViewWillLeave?.();
    this.current?.ionViewWillEnter?.();
    await pause(400); // the animation
    old?.page.ionViewDidLeave?.();
    // Comes last, because a removed page needs its injector until `ionViewDidLeave` has run.
    for (const { injector } of removed) injector.destroy();
  }

  private create(path: string, params: Params): View {
    const changes = new BehaviorSubject(params);
    // The snapshot keeps the parameters from the page's creation, while `params` follows later
    // changes.
    const route = { snapshot: { params, queryParams: {}, data: {} }, params: changes, queryParams: of({}) };
    // `useExisting` hands out the app's own instances under the base class's name, so the pages
    // share state with the rest of the app.
    const providers = [
      { provide: ActivatedRoute, useValue: route },
      { provide: FinderService, useExisting: CustomFinderService },
      { provide: BagMoveService, useExisting: CustomBagMoveService },
    ];
    const injector = createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
    // Called inside the page's injector, because the pages inject services while they are
    // constructed. Paths without a page of their own get an empty object.
    const create = (): View['page'] => {
      if (path === '/') return new FinderPage();
      if (path === '/order/my-bag') return new BagPage() as object;
      return path.startsWith('/location') ? new MenuPage() : {};
    };
    return { path, params: changes, injector, page: runInInjectionContext(injector, create) };
  }
}

/** An alert has `content`. A question about a move has the others. */
interface DialogInputs {
  content?: AlertModalConfig;
  invalids?: BasketProduct[];
  changes?: string[];
}

export type Bag = Guest['bag'];

/** A guest who agrees to each question after a second. */
export class Guest extends SimulatedGuest {
  /** What the guest has read, and the bag at that moment. After `leave`: what the next guest has read. */
  readonly told: { text: string; bag: Bag }[] = [];
  /** The food that the guest has agreed to lose. */
  readonly given: string[] = [];
  /**
   * Set by `leave` and not reset in this class.
   */
  hasLeft = false;
  /** Whether the guest has left without closing a question. */
  isAway = false;
  pages!: Pages;
  /**
   * Set while a dialog is open, so it also tells `waitUntilFree` whether one covers the page.
   */
  private closeDialog?: (result: OverlayEventDetail) => void;

  get url(): string {
    return TestBed.inject(Router).url;
  }

  /** The bag that the app shows. */
  get bag() {
    // Without a basket the fields are `undefined` and `lines` is empty. A product with the
    // quantity 2 appears twice, and sorting makes two bags comparable whatever the order of their
    // products.
    const { basket } = this;
    return {
      restaurant: basket?.vendorid,
      handoff: basket?.isDelivery() ? 'delivery' : basket?.deliverymode,
      address: basket?.deliveryaddress?.streetaddress ?? undefined,
      time: basket?.timewanted?.format('D HH:mm'),
      lines: (basket?.products ?? []).flatMap(({ name, quantity }) => Array<string>(quantity).fill(name)).sort(),
    };
  }

  async open(platform: TestPlatform): Promise<void> {
    // Drops the previous module and its services, so that the same guest can open the app again.
    TestBed.resetTestingModule();
    const dialogs = {
      create: (options: ModalOptions) => this.openDialog(options),
      getTop: async () => undefined,
      load: async () => undefined,
    };
    // Injects `AlertService` at the time of the call, since the module isn't configured yet at
    // this point.
    const constructIonAlert = (alert: AlertModalConfig) => TestBed.inject(AlertService).constructIonModal(alert);
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpBackend, useValue: this.connection },
        { provide: Platform, useValue: { is: () => false } },
        { provide: ModalController, useValue: dialogs },
        { provide: NativeShellService, useValue: { keyboardOpen: NEVER, constructIonAlert, alertController: dialogs } },
        { provide: BRAND_SCREENS, useValue: { alert: async () => Object, availability: async () => Object } },
        provideRouter(ROUTES),
        provideLocationMocks(),
      ],
    });
    this.app = openApp(platform);
    // The watcher, the toasts and the fresh start are connected before the data is loaded, so
    // messages during loading are noted as well.
    TestBed.inject(AlertWatcher).start();
    vi.spyOn(BAG_TOASTS.restaurant, 'show').mockImplementation((text) => this.read(text));
    TestBed.inject(FreshStartService).begun.subscribe(() => this.leave());
    await TestBed.inject(StoreLoaderService).load();
    this.pages = new Pages();
    // The first navigation waits until `Pages` listens to the router.
    TestBed.inject(Router).initialNavigation();
    await this.finish(this.waitUntilFree());
  }

  async visit(url: string): Promise<void> {
    await TestBed.inject(Router).navigateByUrl(url);
    await this.waitUntilFree();
  }

  async goBack(): Promise<void> {
    // `back` returns no promise to wait for, so the pause in `waitUntilFree` has to cover the
    // navigation.
    TestBed.inject(Location).back();
    await this.waitUntilFree();
  }

  /** The next guest comes. */
  leave(): void {
    this.hasLeft = true;
    this.isAway = false;
    // Emptied in place, so whoever holds the array sees it too.
    this.told.length = 0;
    // Closes an open dialog without a role or data, which doesn't count as agreement.
    this.closeDialog?.({});
  }

  /** Returns whether all work ends within minutes. */
  async settle(): Promise<boolean> {
    const { connection, actions } = this;
    // At most 60 rounds of 4 seconds, which is 4 minutes.
    for (let tries = 0; tries < 60; tries++) {
      const { length } = connection.sent;
      await this.finish(pause(4 * SECOND));
      // Quiet means that no request was sent during the round, none is pending and the basket
      // isn't being updated. A pause between two requests that is shorter than a round therefore
      // doesn't end the wait.
      if (length === connection.sent.length && !connection.pending && !actions.isUpdatingBasket()) return true;
    }
    return false;
  }

  /** Waits until a page has opened and no dialog covers it. */
  private async waitUntilFree(): Promise<void> {
    // 700 ms cover the 150 ms of the route's resolver and the 400 ms of the animation. While the
    // guest is away a question stays open, and this goes on until something else closes it.
    do await pause(700);
    while (this.closeDialog);
  }

  private async openDialog({ componentProps, htmlAttributes }: ModalOptions) {
    const { content, invalids = [], changes = [] } = (componentProps ?? {}) as DialogInputs;
    const injector = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    TestBed.inject(DestroyRef).onDestroy(() => injector.destroy());
    let isOpen = true;
    let close!: (result: OverlayEventDetail) => void;
    const closed = new Promise<OverlayEventDetail>((resolve) => (close = resolve));
    this.closeDialog = close;
    void closed.then(() => {
      isOpen = false;
      // A newer dialog may have taken the field over by now, and its function must stay.
      if (this.closeDialog === close) this.closeDialog = undefined;
    });
    // Stepping back closes a question but not an alert.
    if (!content) runInInjectionContext(injector, () => closeOnStepBack(() => close({})));
    const agree = async () => {
      await pause(SECOND);
      // During the second the dialog may have closed in another way, or the guest may have left.
      if (!isOpen || this.isAway) return;
      // Noted before `close`, because the app can change the bag as soon as it has the answer, and
      // `bag.lines` would then lack the lost food.
      this.given.push(...invalids.map(({ name }) => name));
      if (changes.some((change) => change.includes('empty'))) this.given.push(...this.bag.lines);
      close({ data: true, role: 'confirm' });
    };
    const present = async () => {
      const label = htmlAttributes?.['aria-label'] as string;
      this.read(content ? `Alert: ${content.title}, ${content.description}` : `Dialog: ${label}`);
      // Not awaited, so `present` is done once the dialog is shown, and the guest's second runs on
      // beside it.
      void agree();
    };
    const own = { present, onDidDismiss: () => closed, dismiss: async () => close({}), remove: () => undefined };
    // A real element, as callers of a modal controller expect one, with the overlay's methods
    // added to it.
    return Object.assign(new Image(), own);
  }

  private read(text: string): void {
    // `bag` builds a new object at each call, so later changes to the basket don't alter what was
    // noted.
    this.told.push({ text, bag: this.bag });
  }
}
