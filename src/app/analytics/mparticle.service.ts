import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { distinctUntilChanged, map } from 'rxjs';
import { FavoriteOrder } from '../../core/models/favorite-order.model';
import { Restaurant } from '../../core/models/restaurant.model';
import {
  MParticleEventType,
  MParticlePlatform,
  MParticleProductActionType,
  MParticleProductData,
  MParticlePurchase,
} from '../../core/native/mparticle';
import {
  MParticleAnswer,
  MParticleBridge,
  MParticleInput,
  MParticleOperation,
} from '../../core/native/mparticle-bridge.adapter';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { memberRecord } from '../../core/state/member';
import { storeText } from '../../core/util/browser-storage';
import { Logger } from '../../core/util/logger.service';
import { pause } from '../../core/util/pause';
import { reportedAddress } from '../../core/util/reported-address';
import { Environment } from '../settings/environment';
import { orderEntry, restaurantEntry } from './mparticle-records';

/** Exists in `localStorage` while the service may know a member. */
const KNOWS_MEMBER = 'mParticleKnowsMember';
/** Milliseconds to wait for a sign-in, because an unreachable service never responds. */
const SIGN_IN_TIMEOUT_MS = 3000;

type FavoritesList = 'favorite_order_array' | 'favorite_store_array';

/**
 * Reports guests and their actions to the customer-data service. Does nothing without a key. Reports never reject, so
 * callers needn't wait for them.
 */
@Injectable({ providedIn: 'root' })
export class MParticleService {
  private readonly selectors = inject(AppStateSelectors);
  private readonly platform = inject(Platform);
  private readonly bridge = inject(MParticleBridge);
  private readonly logger = new Logger('MParticleService');

  private readonly isNative = this.platform.is('hybrid');
  private readonly key = this.isNative ? Environment.mParticleKey : Environment.mParticleKeyWeb;
  private hasFailed = false;

  /** Web, iPhone or Android, for attributes such as `purchase_source`. */
  readonly source = this.reportedPlatform();

  constructor() {
    if (this.key) this.forgetFormerMember();
  }

  /** In the phone app, native code starts the service. */
  async mParticleInit(): Promise<void> {
    if (!this.key || this.isNative) return;
    const mParticleConfig = await this.send('mParticleConfig', {
      isDevelopmentMode: !Environment.production,
      planID: 'master_data_plan',
      planVer: 2,
      logLevel: Environment.production ? 'none' : 'debug',
    });
    if (mParticleConfig) await this.send('mParticleInit', { key: this.key, mParticleConfig });
  }

  logMParticleEvent(eventName: string, eventType: MParticleEventType, eventProperties?: object): void {
    void this.send('logMParticleEvent', { eventName, eventType, eventProperties });
  }

  logMParticlePageView(pageName: string): void {
    void this.send('logMParticlePageView', { pageName, pageLink: reportedAddress() });
  }

  setUserAttribute(attributeName: string, attributeValue: unknown): void {
    void this.send('setUserAttribute', { attributeName, attributeValue });
  }

  setUserAttributeList(attributeName: string, attributeValues: string[]): Promise<void> {
    return this.send('setUserAttributeList', { attributeName, attributeValues });
  }

  /** Returns the member's id at the service; `undefined` if the service returns none in time. */
  async loginMParticleUser(email: string, customerId?: string | null): Promise<string | undefined> {
    const answer = await Promise.race([
      this.send('loginMParticleUser', { email, customerId }),
      pause(SIGN_IN_TIMEOUT_MS),
    ]);
    return answer?.value;
  }

  logoutMParticleUser(): void {
    localStorage.removeItem(KNOWS_MEMBER);
    void this.send('logoutMParticleUser', {});
  }

  registerMParticleUser(email: string, customerId: string | null, userAttributes: object): void {
    void this.send('registerMParticleUser', { email, customerId, userAttributes });
  }

  updateMParticleCart(
    productData: MParticleProductData,
    eventType: MParticleProductActionType,
    customAttributes: object,
  ): Promise<void> {
    return this.send('updateMParticleCart', { productData, eventType, customAttributes });
  }

  addMParticleProduct(productData: MParticleProductData, customAttributes: object): Promise<void> {
    return this.send('addMParticleProduct', { productData, customAttributes });
  }

  removeMParticleProduct(productData: MParticleProductData, customAttributes: object): Promise<void> {
    return this.send('removeMParticleProduct', { productData, customAttributes });
  }

  submitPurchaseEvent(
    productData: MParticleProductData[],
    customAttributes: object,
    transactionAttributes: MParticlePurchase,
  ): Promise<void> {
    return this.send('submitPurchaseEvent', { productData, customAttributes, transactionAttributes });
  }

  /** Call this after `AppStateActions` has saved the change. */
  sendFavoriteOrderToMP(
    order: Partial<Pick<FavoriteOrder, 'products'>>,
    isAdded: boolean,
    name: string,
  ): Promise<void> {
    const known = this.selectors.now().favoriteOrders?.map((favorite) => orderEntry(favorite.name, favorite.products));
    return this.sendFavorites('favorite_order_array', known, isAdded && orderEntry(name, order.products));
  }

  /** Call this after `AppStateActions` has saved the change. */
  sendFavoriteLocationToMP(restaurant: Restaurant | null, isAdded: boolean): Promise<void> {
    const known = this.selectors.now().favoriteLocations?.map(restaurantEntry);
    return this.sendFavorites('favorite_store_array', known, isAdded && !!restaurant && restaurantEntry(restaurant));
  }

  /** Replaces the service's list. Does nothing before the favourites are loaded, or only the new one would remain. */
  private async sendFavorites(list: FavoritesList, known: string[] | undefined, added: string | false): Promise<void> {
    if (!known) return;
    const entries = added && !known.includes(added) ? [...known, added] : known;
    await this.setUserAttributeList(list, entries);
    this.logMParticleEvent('Update User', MParticleEventType.Other, { [list]: entries.join(',') });
  }

  /**
   * Signs the former member out, because the service remembers its user after the app has closed. Otherwise the next
   * guest's actions would count as the member's.
   */
  private forgetFormerMember(): void {
    const isMember = memberRecord(this.selectors).pipe(map(Boolean), distinctUntilChanged());
    isMember.subscribe((isSignedIn) => {
      if (isSignedIn) storeText(localStorage, KNOWS_MEMBER, 'yes');
      else if (localStorage.getItem(KNOWS_MEMBER)) this.logoutMParticleUser();
    });
  }

  private reportedPlatform(): MParticlePlatform {
    if (Environment.isMobileApp && this.platform.is('ios')) return MParticlePlatform.IPhone;
    return Environment.isMobileApp && this.platform.is('android') ? MParticlePlatform.Android : MParticlePlatform.Web;
  }

  /** Calls an operation of the service. Resolves with `undefined` if there is no key or the service fails. */
  private async send<Name extends MParticleOperation>(
    name: Name,
    input: MParticleInput<Name>,
  ): Promise<MParticleAnswer<Name> | undefined> {
    if (!this.key) return undefined;
    try {
      return await this.bridge.call(name, input);
    } catch (failure) {
      // Log only the first failure, because every report fails if the service is unreachable.
      if (!this.hasFailed) this.logger.warn('The customer-data service could not be told', failure);
      this.hasFailed = true;
      return undefined;
    }
  }
}
