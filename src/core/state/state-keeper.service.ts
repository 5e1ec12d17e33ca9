import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ScannedActionsSubject, State, Store } from '@ngrx/store';
import { filter, fromEvent } from 'rxjs';
import { Basket } from '../models/basket.model';
import { Logger } from '../util/logger.service';
import {
  isBasketChanged,
  isKeptChanged,
  keptAfter,
  keptOf,
  KeptState,
  keptText,
  otherSession,
  PERSISTED_STATE_KEY,
  parseKept,
  sessionPart,
  withKept,
} from './kept-state';
import { LISTED_WRITES, withHistory, withLost } from './lost-write';
import { isSameSession, sessionOf } from './member';
import { STORAGE_UPDATED } from './persist-state.meta-reducer';
import type { RootState } from './root.reducers';

/**
 * Stores a part of the state for other tabs and the next start. Only this class writes its entry in local storage. How
 * tabs share it: docs/basket-states.md.
 */
@Injectable({ providedIn: 'root' })
export class StateKeeper {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject<State<RootState>>(State);
  private readonly logger = new Logger('StateKeeper');

  /** The state when this tab last tried to store it, or loaded changes. */
  private kept = this.state.value;
  /** The stored text when it last matched this tab, and the last stored session that this tab has seen. */
  private text: string | null = null;
  private known = sessionOf({});
  /** The basket whose lines are missing or outdated, because it comes from storage or another tab has changed it. */
  private outdatedBasket?: Basket | null;
  /** The latest texts that any tab has stored, as far as this tab knows, newest first, and the last one of this tab. */
  private history: string[] = [];
  private written: string | null = null;

  constructor() {
    const changes = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === PERSISTED_STATE_KEY),
      takeUntilDestroyed(),
    );
    changes.subscribe(({ newValue }) => this.restoreLost(newValue));
    inject(ScannedActionsSubject).subscribe(({ type }) => {
      if (type.includes(STORAGE_UPDATED)) this.kept = this.state.value;
      else if (isKeptChanged(this.kept, this.state.value)) this.storeState();
    });
    this.loadStored();
    if (!this.text) this.storeState();
  }

  /** Whether the basket must be loaded from the platform, because storage has no lines of a new or changed basket. */
  isBasketOutdated(): boolean {
    const { basket } = this.state.value.appState;
    return !!basket && basket === this.outdatedBasket;
  }

  /** Loads the changes of other tabs. A changed basket may need its lines from the platform: see `isBasketOutdated`. */
  loadStored(): void {
    this.loadPart((stored) => stored);
  }

  /**
   * Loads a new token of another tab or, after a sign-in or sign-out there, the whole state. Other changes wait until
   * the guest uses this tab. Otherwise each tab would react to every change of the basket, for example with a tip.
   */
  loadStoredSession(): void {
    this.loadPart((stored) => {
      const other = otherSession(stored, this.known);
      if (!other) return undefined;
      return other.member === this.known.member ? sessionPart(stored) : stored;
    });
  }

  private loadPart(choose: (stored: KeptState) => KeptState | undefined): void {
    try {
      const text = localStorage.getItem(PERSISTED_STATE_KEY);
      if (!text || text === this.text) return;
      const stored = this.withOwnWrite(text);
      const part = choose(stored);
      if (!part) return;
      const { value: before } = this.state;
      // Try the change first, because an exception in a reducer would prevent all later changes.
      withKept(before, part);
      if (part === stored) this.text = text;
      this.known = sessionOf(stored.appState);
      this.store.dispatch({ type: STORAGE_UPDATED, payload: part });
      if (isBasketChanged(before.appState, part.appState)) this.outdatedBasket = this.state.value.appState.basket;
    } catch (error) {
      console.log('error parsing state ', error);
      this.removeStored();
      this.storeState();
    }
  }

  private storeState(): void {
    const [before, now] = [this.kept, this.state.value];
    this.kept = now;
    try {
      const present = localStorage.getItem(PERSISTED_STATE_KEY);
      const stored = present ? this.withOwnWrite(present) : null;
      const entry = stored ? keptAfter(stored, before, now, this.known) : keptOf(now);
      if (!entry) return;
      if (present) this.remember(present);
      const next = withHistory(entry, stored);
      const text = keptText(next) === present ? present : this.write(next);
      // If `present` is new to this tab, it has changes of another tab that must still be loaded.
      if (!present || present === this.text) this.text = text;
      const session = sessionOf(entry.appState);
      if (isSameSession(session, sessionOf(now.appState))) this.known = session;
    } catch (failure) {
      // Storage is probably full. Delete the old entry, because it could restore a member who has signed out.
      this.logger.error('The state could not be kept', failure);
      this.removeStored();
    }
  }

  /**
   * Returns the stored state with the last write of this tab, which another tab may have overwritten and not restored
   * yet. Otherwise this tab could load a member who has just signed out here.
   */
  private withOwnWrite(text: string): KeptState {
    const stored = parseKept(text);
    if (!this.written || text === this.written) return stored;
    return withLost(stored, parseKept(this.written), this.history) ?? stored;
  }

  /** Stores the state with a new id, and returns the text. */
  private write(state: KeptState): string {
    const writes = [...(state.writes ?? []), Math.random().toString(36).slice(2)].slice(-LISTED_WRITES);
    const text = keptText({ ...state, writes });
    localStorage.setItem(PERSISTED_STATE_KEY, text);
    this.written = text;
    this.remember(text);
    return text;
  }

  private remember(text: string): void {
    this.history = [text, ...this.history.filter((known) => known !== text)].slice(0, LISTED_WRITES);
  }

  /**
   * If two tabs write at the same moment, the second overwrites the first, and a placed order could be lost. The tab
   * that has overwritten the other's text then gets a storage event with it, and restores the lost changes. An inactive
   * tab gets its events late: these texts may be outdated, so their ids decide whether they were lost.
   */
  private restoreLost(theirs: string | null): void {
    if (!theirs) return;
    try {
      const present = localStorage.getItem(PERSISTED_STATE_KEY);
      const isLast = !!present && present === this.written;
      const both = isLast && withLost(parseKept(present), parseKept(theirs), this.history);
      if (both) this.write(both);
    } catch {
      // Storage is full, or a text is damaged. The lost changes aren't restored.
    }
    this.remember(theirs);
  }

  private removeStored(): void {
    try {
      localStorage.removeItem(PERSISTED_STATE_KEY);
    } catch {
      // Without storage, there is nothing to remove.
    }
  }
}
