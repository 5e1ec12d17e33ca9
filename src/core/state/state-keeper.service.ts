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
  parseKept,
  sessionPart,
  withKept,
} from './kept-state';
import { isSameSession, sessionOf } from './member';
import { STORAGE_UPDATED } from './persist-state.meta-reducer';
import type { RootState } from './root.reducers';

/** Where the kept part of the store lies in local storage. */
export const PERSISTED_STATE_KEY = 'gorvel-state';

/** What one tab writes reaches the others a few milliseconds later, on a busy device much later. */
const SAME_MOMENT_MS = 1000;

/** Carries a part of the store across launches and tabs. Nobody else reads or writes its entry in local storage. */
@Injectable({ providedIn: 'root' })
export class StateKeeper {
  private readonly store = inject<Store<RootState>>(Store);
  private readonly state = inject<State<RootState>>(State);
  private readonly logger = new Logger('StateKeeper');

  /** The state when it was last kept or taken in. */
  private kept = this.state.value;
  /** The entry when this tab and it last agreed, and the session in it when this tab last saw it. */
  private text: string | null = null;
  private known = sessionOf({});
  /** What this tab has just written, and what it had found there. */
  private written = { before: '', text: '', since: -Infinity };

  constructor() {
    const changes = fromEvent<StorageEvent>(window, 'storage').pipe(
      filter(({ key }) => key === PERSISTED_STATE_KEY),
      takeUntilDestroyed(),
    );
    changes.subscribe(({ newValue }) => this.restoreLost(newValue));
    inject(ScannedActionsSubject).subscribe(({ type }) => {
      if (type.includes(STORAGE_UPDATED)) this.kept = this.state.value;
      else if (isKeptChanged(this.kept, this.state.value)) this.keep();
    });
    this.takeIn();
    if (!this.text) this.keep();
  }

  /** Takes in all that other tabs have changed. */
  takeIn(): void {
    this.bring((stored) => stored);
  }

  /**
   * Takes in who has signed in or out in another tab, and then all that comes or goes with her. Everything else waits until
   * somebody looks at this tab, or it would answer to each change of the bag by itself, with a tip.
   */
  takeInSession(): void {
    this.bring((stored) => {
      const other = otherSession(stored, this.known);
      if (!other) return undefined;
      return other.member === this.known.member ? sessionPart(stored) : stored;
    });
  }

  private bring(choose: (stored: KeptState) => KeptState | undefined): void {
    try {
      const text = localStorage.getItem(PERSISTED_STATE_KEY);
      if (!text || text === this.text) return;
      const stored = parseKept(text);
      const part = choose(stored);
      if (!part) return;
      // Tried first: a reducer that fails would end the store.
      withKept(this.state.value, part);
      if (part === stored) this.text = text;
      this.known = sessionOf(stored.appState);
      this.store.dispatch({ type: STORAGE_UPDATED, payload: part });
    } catch (error) {
      console.log('error parsing state ', error);
      this.drop();
      this.keep();
    }
  }

  private keep(): void {
    const [before, now] = [this.kept, this.state.value];
    this.kept = now;
    try {
      const present = localStorage.getItem(PERSISTED_STATE_KEY);
      const entry = present ? keptAfter(parseKept(present), before, now, this.known) : keptOf(now);
      if (!entry) return;
      const text = keptText(entry);
      if (text !== present) this.write(text, present ?? '');
      // Else the entry holds something of another tab's that is still to be taken in.
      if (!present || present === this.text) this.text = text;
      const session = sessionOf(entry.appState);
      if (isSameSession(session, sessionOf(now.appState))) this.known = session;
    } catch (failure) {
      // Most likely storage is full. An old entry would bring back a member who has signed out.
      this.logger.error('The state could not be kept', failure);
      this.drop();
    }
  }

  private write(text: string, present: string): void {
    localStorage.setItem(PERSISTED_STATE_KEY, text);
    const now = performance.now();
    const isSameMoment = now - this.written.since < SAME_MOMENT_MS;
    this.written = isSameMoment ? { ...this.written, text } : { before: present, text, since: now };
  }

  /**
   * Two tabs that write in the same moment don't know of each other, and the later text takes the place of the earlier one: an
   * order just placed would be forgotten. Both tabs hear of it, and either puts back what was lost.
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
      // What can't be read or written now is seen to at the next change.
    }
  }

  private drop(): void {
    try {
      localStorage.removeItem(PERSISTED_STATE_KEY);
    } catch {
      // Without storage there is nothing to remove.
    }
  }
}
