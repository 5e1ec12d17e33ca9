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
import { keepText } from '../../core/util/browser-storage';
import { Logger } from '../../core/util/logger.service';
import { pause } from '../../core/util/pause';
import { reportedAddress } from '../../core/util/reported-address';
import { Environment } from '../settings/environment';
import { orderEntry, restaurantEntry } from './mparticle-records';

/** In local storage while the service takes this device for a member's. */
const KNOWS_MEMBER = 'mParticleKnowsMember';
/** How long the answer to a sign-in is worth waiting for. A service out of reach gives none at all. */
const PATIENCE = 3000;

type FavoritesList = 'favorite_order_array' | 'favorite_store_array';

/**
 * Tells the customer-data service who is there and what she does. Nothing happens without a key. A report never fails, so
 * that nobody has to wait for it.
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

  /** Where reports come from: for the attributes `source` and `purchase_source`. */
  readonly source = this.reportedPlatform();

  constructor() {
    if (this.key) this.forgetFormerMember();
  }

  /** The phone's own side starts by itself. */
  async mParticleInit(): Promise<void> {
    if (!this.key || this.isNative) return;
    const mParticleConfig = await this.tell('mParticleConfig', {
      isDevelopmentMode: !Environment.production,
      planID: 'master_data_plan',
      planVer: 2,
      logLevel: Environment.production ? 'none' : 'debug',
    });
    if (mParticleConfig) await this.tell('mParticleInit', { key: this.key, mParticleConfig });
  }

  logMParticleEvent(eventName: string, eventType: MParticleEventType, eventProperties?: object): void {
    void this.tell('logMParticleEvent', { eventName, eventType, eventProperties });
  }

  logMParticlePageView(pageName: string): void {
    void this.tell('logMParticlePageView', { pageName, pageLink: reportedAddress() });
  }

  setUserAttribute(attributeName: string, attributeValue: unknown): void {
    void this.tell('setUserAttribute', { attributeName, attributeValue });
  }

  setUserAttributeList(attributeName: string, attributeValues: string[]): Promise<void> {
    return this.tell('setUserAttributeList', { attributeName, attributeValues });
  }

  /** Answers with the id under which the service knows the member, or with nothing. */
  async loginMParticleUser(email: string, customerId?: string | null): Promise<string | undefined> {
    const answer = await Promise.race([this.tell('loginMParticleUser', { email, customerId }), pause(PATIENCE)]);
    return answer?.value;
  }

  logoutMParticleUser(): void {
    localStorage.removeItem(KNOWS_MEMBER);
    void this.tell('logoutMParticleUser', {});
  }

  registerMParticleUser(email: string, customerId: string | null, userAttributes: object): void {
    void this.tell('registerMParticleUser', { email, customerId, userAttributes });
  }

  updateMParticleCart(
    productData: MParticleProductData,
    eventType: MParticleProductActionType,
    customAttributes: object,
  ): Promise<void> {
    return this.tell('updateMParticleCart', { productData, eventType, customAttributes });
  }

  addMParticleProduct(productData: MParticleProductData, customAttributes: object): Promise<void> {
    return this.tell('addMParticleProduct', { productData, customAttributes });
  }

  removeMParticleProduct(productData: MParticleProductData, customAttributes: object): Promise<void> {
    return this.tell('removeMParticleProduct', { productData, customAttributes });
  }

  submitPurchaseEvent(
    productData: MParticleProductData[],
    customAttributes: object,
    transactionAttributes: MParticlePurchase,
  ): Promise<void> {
    return this.tell('submitPurchaseEvent', { productData, customAttributes, transactionAttributes });
  }

  /** For a change that the platform has made, after the favourites have been loaded again. */
  sendFavoriteOrderToMP(
    order: Partial<Pick<FavoriteOrder, 'products'>>,
    isAdded: boolean,
    name: string,
  ): Promise<void> {
    const known = this.selectors.now().favoriteOrders?.map((favorite) => orderEntry(favorite.name, favorite.products));
    return this.sendFavorites('favorite_order_array', known, isAdded && orderEntry(name, order.products));
  }

  /** For a change that the platform has made, after the favourites have been loaded again. */
  sendFavoriteLocationToMP(restaurant: Restaurant | null, isAdded: boolean): Promise<void> {
    const known = this.selectors.now().favoriteLocations?.map(restaurantEntry);
    return this.sendFavorites('favorite_store_array', known, isAdded && !!restaurant && restaurantEntry(restaurant));
  }

  /** The list replaces the one that the service has. One that was never loaded would leave the member a single favourite. */
  private async sendFavorites(list: FavoritesList, known: string[] | undefined, added: string | false): Promise<void> {
    if (!known) return;
    const entries = added && !known.includes(added) ? [...known, added] : known;
    await this.setUserAttributeList(list, entries);
    this.logMParticleEvent('Update User', MParticleEventType.Other, { [list]: entries.join(',') });
  }

  /**
   * The service remembers its user from one run to the next. Whether she signs out here or in another tab, or her session
   * ends while the app is closed: the next guest must not count as her.
   */
  private forgetFormerMember(): void {
    const isMember = memberRecord(this.selectors).pipe(map(Boolean), distinctUntilChanged());
    isMember.subscribe((isSignedIn) => {
      if (isSignedIn) keepText(localStorage, KNOWS_MEMBER, 'yes');
      else if (localStorage.getItem(KNOWS_MEMBER)) this.logoutMParticleUser();
    });
  }

  private reportedPlatform(): MParticlePlatform {
    if (Environment.isMobileApp && this.platform.is('ios')) return MParticlePlatform.IPhone;
    return Environment.isMobileApp && this.platform.is('android') ? MParticlePlatform.Android : MParticlePlatform.Web;
  }

  /** Resolves with nothing when the service can't be told. */
  private async tell<Name extends MParticleOperation>(
    name: Name,
    input: MParticleInput<Name>,
  ): Promise<MParticleAnswer<Name> | undefined> {
    if (!this.key) return undefined;
    try {
      return await this.bridge.call(name, input);
    } catch (failure) {
      // One line is enough: when the service is out of reach, every report fails.
      if (!this.hasFailed) this.logger.warn('The customer-data service could not be told', failure);
      this.hasFailed = true;
      return undefined;
    }
  }
}
