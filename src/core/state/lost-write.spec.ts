/*
 * Simulates two tabs, each with its own store, `StateKeeper` and copy of local storage, and checks
 * that both end with the same stored state. They share one window, so the mocked `Storage` methods
 * act on `Tab.active`, which must be set before a keeper runs. A write changes the writer's copy
 * at once and waits in both queues; `getWrites` brings it to the other copy, then `getEvents`
 * tells the keeper.
 */
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { User } from '../models/user.model';
import { ActionName } from './dispatcher';
import { PERSISTED_STATE_KEY, parseKept } from './kept-state';
import { rootReducers } from './root.reducers';
import { StateKeeper } from './state-keeper.service';
import { storeConfig } from './store-config';

/** A tab in its own process: it gets the writes of the other tab with a delay, and their events even later. */
class Tab {
  static active: Tab;
  other?: Tab;
  private readonly keeper: StateKeeper;
  private readonly store: Store;
  private readonly tell: (event: StorageEvent) => void;
  private readonly writes: { text: string; isOwn: boolean }[] = [];
  private readonly events: string[] = [];

  constructor(public storage: string | null) {
    Tab.active = this;
    // Catches the keeper's listener, so that `getEvents` can call it for this tab alone. An event
    // on the shared window would reach both keepers.
    const listen = vi.spyOn(window, 'addEventListener');
    const providers = [provideStore(rootReducers, storeConfig), StateKeeper];
    const injector = createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
    this.store = injector.get(Store);
    this.keeper = injector.get(StateKeeper);
    this.tell = listen.mock.calls.find(([name]) => name === 'storage')![1] as never;
    listen.mockRestore();
  }

  dispatch(type: ActionName, payload?: unknown) {
    Tab.active = this;
    this.store.dispatch({ type, payload });
  }

  loadSession() {
    Tab.active = this;
    this.keeper.loadStoredSession();
  }

  write(text: string) {
    this.storage = text;
    this.writes.push({ text, isOwn: true });
    this.other?.writes.push({ text, isOwn: false });
  }

  /**
   * Both queues have the same order, so both copies end with the newest write. If A writes x and
   * then B writes y, A takes y, while B ignores x, because its own y still waits.
   */
  getWrites() {
    while (this.writes.length) {
      const { text, isOwn } = this.writes.shift()!;
      // Until its own write is confirmed, the tab ignores older ones.
      if (!isOwn && !this.writes.some((write) => write.isOwn)) this.storage = text;
      // Queued even if the write was ignored, so the keeper still hears of a text that its own
      // write has replaced.
      if (!isOwn) this.events.push(text);
    }
  }

  getEvents() {
    Tab.active = this;
    for (const newValue of this.events.splice(0)) {
      this.tell(new StorageEvent('storage', { key: PERSISTED_STATE_KEY, newValue }));
    }
  }

  isUpToDate() {
    return !this.writes.length && !this.events.length;
  }
}

type Step = (a: Tab, b: Tab) => void;

const signIn = (tab: Tab, userguid: string) => {
  tab.dispatch('AUTHENTICATE_OAUTH', { token: `token of ${userguid}` });
  tab.dispatch('AUTHENTICATE', new User({ userguid }));
};
const signOut: Step = (_, b) => b.dispatch('SESSION_ENDED');
const order: Step = (_, b) => b.dispatch('SET_LAST_SESSION_ORDER', { placedAt: 1 });
const loadSession: Step = (_, b) => {
  b.getWrites();
  b.loadSession();
};
const redirect: Step = (a) => {
  a.loadSession();
  a.dispatch('SET_REDIRECT', '/bag');
};
/** Writes often, perhaps before the tab gets the events of the other tab. */
const changeTips: Step = (a) => [...Array(12).keys()].forEach((index) => a.dispatch('SET_TIP_INDEX', index));

/** Every sequence in which tab A changes something twice during the steps of tab B. */
function allOrders(steps: Step[]): Step[][] {
  // Includes the place after the last step. One step gives places 0 and 1, and so 3 sequences;
  // three steps give 10.
  const places = [...steps.keys(), steps.length];
  return places.flatMap((first) =>
    places
      .filter((second) => second >= first)
      .map((second) => [
        ...steps.slice(0, first),
        redirect,
        ...steps.slice(first, second),
        changeTips,
        ...steps.slice(second),
      ]),
  );
}

test.each<[string, Step[], object]>([
  [
    'an order is kept',
    [order],
    { authentication: { userguid: 'm-1' }, lastSessionOrder: {}, redirect: '/bag', tipIndex: 11 },
  ],
  [
    'the next member stays signed in',
    [order, signOut, (_, b) => signIn(b, 'm-2')],
    { authentication: { userguid: 'm-2' }, authenticationOauth: { token: 'token of m-2' } },
  ],
  [
    'a member who was signed in only for a moment stays signed out',
    [order, signOut, (_, b) => signIn(b, 'm-2'), signOut, loadSession, order],
    { authentication: null, authenticationOauth: null },
  ],
])('%s, whenever another tab writes and gets the events', (_, steps, expected) => {
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => Tab.active.storage);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation((_key, text) => Tab.active.write(text));
  for (const all of allOrders(steps)) {
    // Tab A gets events from step `resumed` on, so at least after the last step.
    for (const resumed of all.keys()) {
      for (const isBlocked of [true, false]) {
        const a = new Tab(null);
        signIn(a, 'm-1');
        a.getWrites();
        const b = new Tab(a.storage);
        [a.other, b.other] = [b, a];
        all.forEach((step, index) => {
          step(a, b);
          // A blocked tab gets nothing, and an inactive one only the writes.
          if (!isBlocked || index >= resumed) a.getWrites();
          if (index >= resumed) a.getEvents();
        });
        // Handling an event may cause another write, so the tabs take turns until nothing waits.
        // The limit turns an endless exchange into a failed expectation.
        for (let round = 0; round < 9 && !(a.isUpToDate() && b.isUpToDate()); round++) {
          for (const tab of [b, a]) {
            tab.getWrites();
            tab.getEvents();
          }
        }
        expect([a.isUpToDate(), b.isUpToDate(), a.storage]).toEqual([true, true, b.storage]);
        // Compares only the listed fields: the empty `lastSessionOrder` matches any object, and
        // `tipIndex` 11 is the last of 12 dispatches.
        expect(parseKept(a.storage!).appState).toMatchObject(expected);
      }
    }
  }
});
