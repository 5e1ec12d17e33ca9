import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ScannedActionsSubject, State, Store } from '@ngrx/store';
import { filter, fromEvent } from 'rxjs';
import { Logger } from '../util/logger.service';
import {
  bothChanges,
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
import { isSameSession, sessionOf } from './member';
import { STORAGE_UPDATED } from './persist-state.meta-reducer';
import type { RootState } from './root.reducers';

/** Writes of two tabs within this time count as simultaneous, because busy devices report them late. */
const SAME_MOMENT_MS = 1000;

/** Stores a part of the state for other tabs and the next start. Only this class writes its entry in local storage. */
@Injectable({ providedIn: 'root' })
export class StateKeeper {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject<State<RootState>>(State);
  private readonly logger = new Logger('StateKeeper');

  /** The state when it was last stored or loaded. */
  private kept = this.state.value;
  /** The stored text when it last matched this tab, and the last stored session that this tab has seen. */
  private text: string | null = null;
  private known = sessionOf({});
  /** The text that this tab has just written, and the text before it. */
  private written = { before: '', text: '', since: -Infinity };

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

  /** Loads all changes of other tabs. */
  loadStored(): void {
    this.loadPart((stored) => stored);
  }

  /**
   * Loads a sign-in, sign-out or new token of another tab; for another member, the whole state. Other changes wait
   * until the guest uses this tab. Otherwise each tab would react to every change of the basket, for example with a
   * tip.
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
      const stored = parseKept(text);
      const part = choose(stored);
      if (!part) return;
      // Try the change first, because an exception in a reducer would prevent all later changes.
      withKept(this.state.value, part);
      if (part === stored) this.text = text;
      this.known = sessionOf(stored.appState);
      this.store.dispatch({ type: STORAGE_UPDATED, payload: part });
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
      const entry = present ? keptAfter(parseKept(present), before, now, this.known) : keptOf(now);
      if (!entry) return;
      const text = keptText(entry);
      if (text !== present) this.write(text, present ?? '');
      // Otherwise the entry has changes of another tab that this one must still load.
      if (!present || present === this.text) this.text = text;
      const session = sessionOf(entry.appState);
      if (isSameSession(session, sessionOf(now.appState))) this.known = session;
    } catch (failure) {
      // Storage is probably full. Delete the old entry, because it would restore a member who has signed out.
      this.logger.error('The state could not be kept', failure);
      this.removeStored();
    }
  }

  private write(text: string, present: string): void {
    localStorage.setItem(PERSISTED_STATE_KEY, text);
    const now = performance.now();
    const isSameMoment = now - this.written.since < SAME_MOMENT_MS;
    this.written = isSameMoment ? { ...this.written, text } : { before: present, text, since: now };
  }

  /**
   * If two tabs write at the same moment, the second overwrites the first, and a placed order could be lost. Both tabs
   * then get a storage event, and either restores the lost changes.
   */
  private restoreLost(theirs: string | null): void {
    const { before, text, since } = this.written;
    if (!before || performance.now() - since > SAME_MOMENT_MS) return;
    try {
      const present = localStorage.getItem(PERSISTED_STATE_KEY);
      const lost = theirs === present ? text : theirs;
      if (!present || !lost) return;
      const both = keptText(bothChanges(parseKept(before), parseKept(lost), parseKept(present)));
      if (both !== present) localStorage.setItem(PERSISTED_STATE_KEY, both);
    } catch {
      // The next change tries again.
    }
  }

  private removeStored(): void {
    try {
      localStorage.removeItem(PERSISTED_STATE_KEY);
    } catch {
      // Without storage, there is nothing to remove.
    }
  }
}
