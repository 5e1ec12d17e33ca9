import { Injectable, NgZone, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { Card } from '@braze/web-sdk';
import { Subject, filter, firstValueFrom, from, race, timer } from 'rxjs';
import { GorvelAdmin } from '../../core/api/gorvel-admin.service';
import { User } from '../../core/models/user.model';
import { BrazeBridge } from '../../core/native/braze-bridge.adapter';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { storeText } from '../../core/util/browser-storage';
import { Logger } from '../../core/util/logger.service';
import { Environment } from '../settings/environment';
import { BrazeSdk, BrazeSdkAdapter } from './braze-sdk.adapter';
import { ContentCardList, cardsFor, contentCardViews, placeholderView } from './content-card.model';
import { hasConsent, onConsent } from './cookie-consent';

interface Placeholder {
  name: string;
  description?: string;
}

const PLACEHOLDERS = 'brazePlaceholders';
const SLOTS = ['Home_Page_mainpromo', 'Home_Page_bottompromo', 'Location_Finder_promo_map'];
/** Milliseconds to wait for the service, which may never respond. */
const LONGEST_WAIT_MS = 1000;
/** Milliseconds after which cards are outdated. */
const CARDS_FRESH_MS = 60_000;
/** Milliseconds in which a card isn't reported again, because several updates in a row render it. */
const SAME_VIEW_MS = 10_000;

/** The messaging service's content cards and feature flags. Inactive without a key, or without consent in a browser. */
@Injectable({ providedIn: 'root' })
export class BrazeService {
  /** Whether a session is open. */
  initialized = false;
  /** The member's e-mail address; empty for a guest. */
  currentUser = '';
  brazePlaceholders: Partial<Record<string, Placeholder>> = {};
  brazeObject?: BrazeSdk;

  private readonly updates = new Subject<void>();
  /** Emits when the cards may have changed. */
  readonly cardUpdates = this.updates.asObservable();

  private session?: Promise<void>;
  private isFollowing = false;
  private isListening = false;
  private askedAt = 0;
  private readonly looks = new Map<string | undefined, number>();

  private readonly sdk = inject(BrazeSdkAdapter);
  private readonly bridge = inject(BrazeBridge);
  private readonly admin = inject(GorvelAdmin);
  private readonly selectors = inject(AppStateSelectors);
  private readonly pages = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
  private readonly zone = inject(NgZone);
  private readonly logger = new Logger('BrazeService');

  /** Starts the service. Callers repeat this, so that cards also appear after a late consent or a lost connection. */
  init(): void {
    if (!Environment.brazeWebApiKey) return;
    if (!this.isFollowing) {
      this.isFollowing = true;
      this.selectors.authentication.subscribe((member) => this.follow(member));
      this.pages.subscribe(() => this.followConsent());
    }
    if (isAllowed()) void this.startBrazeSession();
    this.followConsent();
  }

  startBrazeSession(): Promise<void> {
    // The service's code uses timers, which must not trigger change detection.
    this.session ??= this.zone
      .runOutsideAngular(() => this.openSession())
      .catch((failure) => {
        this.session = undefined;
        this.logger.error('The messaging service could not be started', failure);
      });
    return this.session;
  }

  async showContentCards(slot: string): Promise<ContentCardList> {
    // Called again, because the consent manager may have loaded after the first card.
    this.init();
    const cards = Environment.brazeContentCards ? await this.loadCards(slot) : [];
    if (!cards.some(({ image }) => image)) {
      if (SLOTS.includes(slot)) await this.getGorvelOptions();
      cards.push(placeholderView(slot, textOf(this.brazePlaceholders[slot]?.description)));
    }
    return { cards, carousel: cards.some(({ display }) => display === 'carousel') };
  }

  /** Loads the placeholders of the editors, and stores them for this browser tab. */
  async getGorvelOptions(): Promise<void> {
    let known = sessionStorage.getItem(PLACEHOLDERS);
    if (!known) {
      const options = await firstValueFrom(this.admin.getOptions());
      const found = options.filter(({ name }) => SLOTS.includes(name));
      known = JSON.stringify(Object.fromEntries(found.map((option) => [option.name, option])));
      storeText(sessionStorage, PLACEHOLDERS, known);
    }
    this.brazePlaceholders = JSON.parse(known);
  }

  logContentCardClick(card?: Card): void {
    if (card && Environment.brazeContentCards) this.checkConsent()?.logContentCardClick(card);
  }

  /** Returns the texts of a feature flag; `false` if it is off or not available. */
  async getFeatureFlag(id: string): Promise<{ title: string | null; body: string | null } | false> {
    if (!this.initialized) this.init();
    await withTimeLimit(this.session);
    const sdk = this.checkConsent();
    if (!sdk) return false;
    await withTimeLimit(new Promise<void>((done) => sdk.refreshFeatureFlags(done, done)));
    const flag = sdk.getFeatureFlag(id);
    sdk.logFeatureFlagImpression(id);
    return !!flag?.enabled && { title: flag.getStringProperty('title'), body: flag.getStringProperty('body') };
  }

  /** Listens to the consent manager once it exists, because it may load after the first page. */
  private followConsent(): void {
    this.checkConsent();
    if (Environment.isMobileApp || this.isListening) return;
    this.isListening = onConsent((isGiven) => (isGiven ? void this.startBrazeSession() : this.endSession()));
  }

  /** Returns the open session, or ends it if the guest has withdrawn the consent, maybe in another tab. */
  private checkConsent(): BrazeSdk | undefined {
    if (this.brazeObject && !isAllowed()) this.endSession();
    return this.brazeObject;
  }

  private async openSession(): Promise<void> {
    const { brazeWebApiKey = '', brazeBaseUrl = '' } = Environment;
    const sdk = await this.sdk.load();
    if (!sdk.initialize(brazeWebApiKey, { baseUrl: brazeBaseUrl, enableLogging: false })) return;
    this.brazeObject = sdk;
    // Only now can the service delete what an earlier session has stored.
    if (!isAllowed()) return this.endSession();
    this.initialized = true;
    // Subscribe before the session opens, because it loads the cards only for subscribers.
    sdk.subscribeToContentCardsUpdates(() => this.zone.run(() => this.updates.next()));
    this.setUser(sdk);
    if (!sdk.getCachedContentCards()?.lastUpdated) await firstValueFrom(this.updates);
  }

  /** After a withdrawn consent, ends the session and deletes the service's data on this device. */
  private endSession(): void {
    const sdk = this.brazeObject;
    this.session = undefined;
    this.brazeObject = undefined;
    this.initialized = false;
    if (!sdk) return;
    this.zone.runOutsideAngular(() => {
      sdk.wipeData();
      sdk.destroy();
    });
    this.updates.next();
  }

  private follow(member?: User | null): void {
    if (member && !member.email) return;
    const email = member?.email ?? '';
    if (email === this.currentUser) return;
    this.currentUser = email;
    const sdk = this.checkConsent();
    if (sdk) this.setUser(sdk);
    if (!email) return;
    this.bridge
      .send('login', { userId: email })
      .catch((failure) => this.logger.error("The phone's messaging code was not told of the member", failure));
  }

  /** Opens a session. If cards are enabled, first sets the member, or deletes the data of the previous one. */
  private setUser(sdk: BrazeSdk): void {
    this.askedAt = Date.now();
    this.zone.runOutsideAngular(() => {
      if (Environment.brazeContentCards) {
        if (this.currentUser) sdk.changeUser(this.currentUser);
        else if (sdk.getUser()?.getUserId()) sdk.wipeData();
      }
      sdk.openSession();
    });
  }

  private async loadCards(slot: string) {
    await withTimeLimit(this.session);
    const sdk = this.checkConsent();
    if (!sdk) return [];
    if (Date.now() - this.askedAt > CARDS_FRESH_MS) this.refresh(sdk);
    const cards = cardsFor(slot, sdk.getCachedContentCards()?.cards ?? []);
    this.reportLooks(sdk, cards);
    return contentCardViews(cards, { typeOf: sdk.typeOf, isMobileApp: Environment.isMobileApp });
  }

  private refresh(sdk: BrazeSdk): void {
    this.askedAt = Date.now();
    this.zone.runOutsideAngular(() => sdk.requestContentCardsRefresh());
  }

  private reportLooks(sdk: BrazeSdk, cards: Card[]): void {
    const now = Date.now();
    const seen = cards.filter(({ id }) => now - (this.looks.get(id) ?? 0) > SAME_VIEW_MS);
    for (const { id } of seen) this.looks.set(id, now);
    if (seen.length) sdk.logContentCardImpressions(seen);
  }
}

/** Whether the service may be used. Only browsers have a consent manager. */
function isAllowed(): boolean {
  return !!Environment.isMobileApp || hasConsent();
}

async function withTimeLimit(answer?: Promise<void>): Promise<void> {
  if (answer) await firstValueFrom(race(from(answer), timer(LONGEST_WAIT_MS)));
}

/** Returns the text of an editor's markup, which is the URL of a picture. */
function textOf(markup?: string): string | undefined {
  return new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent.trim() || undefined;
}
