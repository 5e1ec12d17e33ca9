/*
 * Tests who the messaging service takes for its user, which cards a page gets, and how long a page
 * waits for them. The fake service writes its calls as short lines into `told`, so most tests
 * compare what happened and in which order, such as deleting a user before opening a session.
 * `setUp` puts the fake behind the loader and returns the handles for changing the member or
 * failing the load. Consent is simulated by a cookie and by a stub of the consent manager.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { BehaviorSubject, NEVER, defer } from 'rxjs';
import { GorvelAdmin } from '../../core/api/gorvel-admin.service';
import { BrazeBridge } from '../../core/native/braze-bridge.adapter';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { changeSettings } from '../settings/environment';
import { brazeSdk } from './braze-sdk';
import { BrazeSdkAdapter } from './braze-sdk.adapter';
import { BrazeService } from './braze.service';
import { hasMessagingUser } from './has-messaging-user';

const HOME = 'Home_Page_mainpromo';
const FINDER = 'Location_Finder_promo_main';
const ann = { email: 'ann@example.com' };

/**
 * `extras` are added to the location, whereas `data` comes last and replaces whole fields. `{
 * extras: {} }` as `data` therefore makes a card without any location.
 */
const card = (id: string, extras: object = {}, data: object = {}) => ({
  id,
  imageUrl: 'bacon.jpg',
  extras: { location: HOME, ...extras },
  ...data,
});

/** A fake of the messaging service, which still knows its user after a reload. */
function messaging({ user = '', cards = [] as object[], isReachable = true } = {}) {
  const told: string[] = [];
  const listeners: (() => void)[] = [];
  const record = (what: string) => void told.push(what);
  return {
    told,
    update: () => listeners.forEach((listener) => listener()),
    sdk: {
      initialize: () => true,
      subscribeToContentCardsUpdates: (listener: () => void) => listeners.push(listener),
      // Reads `user` at the time of the call, so it follows the two functions below that change
      // it.
      getUser: () => ({ getUserId: () => user }),
      changeUser: (name: string) => record(`user ${(user = name)}`),
      // The old name is put into the line before it is cleared, so the line tells whose data was
      // deleted.
      wipeData: () => record(`wipe ${user}${(user = '')}`),
      openSession: () => record('open'),
      destroy: () => record('destroy'),
      requestContentCardsRefresh: () => record('refresh'),
      // `null` means that cards have never arrived, which makes the page wait.
      getCachedContentCards: () => ({ cards, lastUpdated: isReachable ? new Date() : null }),
      logContentCardImpressions: (seen: { id: string }[]) => record(`seen ${seen.map(({ id }) => id)}`),
      typeOf: () => 'ClassicCard',
    },
  };
}

/**
 * By default a guest in the phone app, where the tests need no consent cookie. Tests about consent
 * switch to the browser.
 */
function setUp(service = messaging(), { member = null as object | null, settings = {} } = {}) {
  changeSettings({ brazeWebApiKey: 'key', brazeContentCards: true, isMobileApp: true, loggerLevels: [], ...settings });
  const authentication = new BehaviorSubject(member);
  const load = vi.fn(async () => service.sdk);
  const send = vi.fn(async () => undefined);
  // The editors' content names its picture inside HTML, and only for `HOME`. The second entry has
  // no description at all.
  const getOptions = vi.fn(() =>
    defer(async () => [{ name: HOME, value: '', description: '<p> <b>promo.jpg</b></p>' }, { name: 'Other' }]),
  );
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: BrazeSdkAdapter, useValue: { load } },
      { provide: BrazeBridge, useValue: { send } },
      { provide: GorvelAdmin, useValue: { getOptions } },
      { provide: AppStateSelectors, useValue: { authentication } },
    ],
  });
  const braze = TestBed.inject(BrazeService);
  // Gives the ids in the order in which the page would show the cards.
  const ids = async (place = HOME) => (await braze.showContentCards(place)).cards.map(({ id }) => id);
  return { braze, authentication, load, send, getOptions, ids };
}

describe('the user of the messaging service', () => {
  test('a guest never gets the cards of the previous member', async () => {
    const service = messaging({ user: ann.email });
    await setUp(service).braze.showContentCards(HOME);
    // The session may open only after the deletion, or it would still belong to the previous
    // member.
    expect(service.told).toEqual([`wipe ${ann.email}`, 'open']);
  });

  test('changes once with each member', async () => {
    const service = messaging();
    const { braze, authentication, send } = setUp(service, { member: ann });
    braze.init();
    await braze.showContentCards(HOME);
    // Although both calls above need the user, it is set only once.
    expect(service.told).toEqual([`user ${ann.email}`, 'open']);

    // A new object with the same address is the same member, so nothing may be sent again.
    authentication.next({ ...ann });
    expect(send).toHaveBeenCalledExactlyOnceWith('login', { userId: ann.email });
    authentication.next(null);
    authentication.next(ann);
    // Skips the two lines checked above. Signing out deletes the user and opens a session for the
    // guest; signing in again sets the user anew.
    expect(service.told.slice(2)).toEqual([`wipe ${ann.email}`, 'open', `user ${ann.email}`, 'open']);
    // Two messages in all, although the user was first Ann, then a guest, then Ann again.
    expect(send).toHaveBeenCalledTimes(2);
  });

  // Writes the group as the cookie has it, with an encoded colon: `true` gives `C0003%3A1`,
  // `false` gives `C0003%3A0`.
  const giveConsent = (isGiven: boolean) => (document.cookie = `OptanonConsent=groups=C0003%3A${Number(isGiven)}`);

  test('is found in storage without the code of the service', () => {
    changeSettings({ brazeWebApiKey: 'key' });
    expect(hasMessagingUser()).toBe(false);
    // Uses the real library instead of the fake, because the check depends on what the library
    // itself leaves in storage. `destroy` ends it without removing the user.
    brazeSdk.initialize('key', { baseUrl: 'https://messages.test' });
    brazeSdk.changeUser(ann.email);
    brazeSdk.destroy();
    expect(hasMessagingUser()).toBe(true);
  });

  test('is also deleted in a browser without consent', async () => {
    giveConsent(false);
    const service = messaging({ user: ann.email });
    await setUp(service, { settings: { isMobileApp: false } }).braze.startBrazeSession();
    // The service is loaded only to delete the user: no session is opened, and it is shut down
    // afterwards.
    expect(service.told).toEqual([`wipe ${ann.email}`, 'destroy']);
  });

  test('is not reported without a key, nor in a browser before the consent', async () => {
    const withoutKey = setUp(undefined, { member: ann, settings: { brazeWebApiKey: '' } });
    // The page still gets the editors' card, which has the id "1".
    expect(await withoutKey.ids()).toEqual(['1']);
    expect([withoutKey.load, withoutKey.send].some(({ mock }) => mock.calls.length)).toBe(false);

    // The second half needs its own providers, and a test module can't be configured again once it
    // has been used.
    TestBed.resetTestingModule();
    let change!: (event: { detail: string[] }) => void;
    // Keeps the listener that the service registers, so the test can report a change of consent
    // itself.
    vi.stubGlobal('OneTrust', { OnConsentChanged: (listener: typeof change) => (change = listener) });
    const { load, braze } = setUp(undefined, { settings: { isMobileApp: false } });
    await braze.showContentCards(HOME);
    // A change without the group `C0003` isn't the consent that the service waits for.
    change({ detail: ['C0001'] });
    expect(load).not.toHaveBeenCalled();
    change({ detail: ['C0001', 'C0003'] });
    expect(load).toHaveBeenCalledOnce();
  });

  const openPage = () => TestBed.inject(Router).navigateByUrl('/menu');

  // Nothing announces the withdrawal in these cases, so each row is an occasion on which the
  // cookie has to be read again.
  test.each<[string, (braze: ReturnType<typeof setUp>) => unknown]>([
    ['the next cards', ({ ids }) => ids()],
    ['the next page', openPage],
    ['the next member', ({ authentication }) => authentication.next(ann)],
  ])('is deleted after the consent was withdrawn in another tab, at the latest with %s', async (_, goOn) => {
    giveConsent(true);
    const service = messaging();
    const braze = setUp(service, { settings: { isMobileApp: false } });
    await braze.ids();
    giveConsent(false);
    await goOn(braze);
    // No name follows "wipe", because the session was a guest's.
    expect(service.told).toEqual(['open', 'wipe ', 'destroy']);
  });

  test('is deleted when the consent manager reports so, even if it has loaded after the first page', async () => {
    // The consent manager is missing at first, so the service can't register a listener yet.
    vi.stubGlobal('OneTrust', undefined);
    giveConsent(true);
    const service = messaging();
    await setUp(service, { settings: { isMobileApp: false } }).ids();
    let change!: (event: { detail: string[] }) => void;
    vi.stubGlobal('OneTrust', { OnConsentChanged: (listener: typeof change) => (change = listener) });
    // Opening a page gives the service another chance to register. Without it, `change` would
    // still be unset below.
    await openPage();
    change({ detail: ['C0001'] });
    expect(service.told).toEqual(['open', 'wipe ', 'destroy']);
  });
});

describe('content cards', () => {
  test('are sorted by priority, without duplicates, and not reported again at once', async () => {
    // Priorities are texts and may be negative. One card comes twice, and two don't belong to
    // `HOME`.
    const cards = [
      card('none'),
      card('low', { priority: '-3' }),
      card('high', { priority: '5', display: 'carousel' }),
      card('none'),
      card('elsewhere', { location: FINDER }),
      card('nowhere', {}, { extras: {} }),
    ];
    const service = messaging({ cards });
    const { braze, ids } = setUp(service);
    // The highest number comes first, and a card without a priority comes even after -3.
    expect(await ids()).toEqual(['high', 'low', 'none']);
    // A single card with the display "carousel" is enough.
    expect((await braze.showContentCards(HOME)).carousel).toBe(true);
    // Two displays give one report. It lists the cards of this place as they were delivered,
    // before sorting and with the duplicate.
    expect(service.told.filter((line) => line.startsWith('seen'))).toEqual(['seen none,low,high,none']);
  });

  test('are followed by the picture of the editors if they have none', async () => {
    const { braze, getOptions } = setUp(messaging({ cards: [card('text', {}, { imageUrl: '', title: 'Hello' })] }));
    const pictures = async (place: string) => (await braze.showContentCards(place)).cards.map(({ image }) => image);
    // The card with only a text stays first, and the editors' picture is added behind it.
    expect(await pictures(HOME)).toEqual([undefined, 'promo.jpg']);
    expect(await pictures(HOME)).toEqual([undefined, 'promo.jpg']);
    // There is neither a card nor an editors' entry for this place, yet one card without a picture
    // is returned.
    expect(await pictures(FINDER)).toEqual([undefined]);
    // Three displays at two places share one request.
    expect(getOptions).toHaveBeenCalledOnce();
  });

  test('delay a page for one second at most', async () => {
    vi.useFakeTimers();
    const { ids, load } = setUp(messaging({ isReachable: false }));
    const answer = ids();
    // The asynchronous variant also lets promises continue between the timers, which the pending
    // answer needs.
    await vi.advanceTimersByTimeAsync(1000);
    expect(await answer).toEqual(['1']);

    TestBed.resetTestingModule();
    const offline = setUp();
    offline.load.mockRejectedValueOnce(new Error('offline'));
    expect(await offline.ids()).toEqual(['1']);
    await offline.ids();
    // A failed load isn't kept: the second display tries again. The successful one in the first
    // half was needed only once.
    expect(offline.load).toHaveBeenCalledTimes(2);
    expect(load).toHaveBeenCalledOnce();
  });

  test('are requested again after a minute', async () => {
    vi.useFakeTimers();
    const service = messaging();
    const { ids } = setUp(service);
    await ids();
    await ids();
    expect(service.told).not.toContain('refresh');
    // Just over the minute; the two displays before it had to manage with the cards at hand.
    vi.advanceTimersByTime(61_000);
    await ids();
    expect(service.told).toContain('refresh');
  });
});

test('a feature flag without a response is off', async () => {
  vi.useFakeTimers();
  const service = messaging();
  // Extends the very object that the loader returns, so the replacement further down also reaches
  // the service after loading.
  const sdk = Object.assign(service.sdk, {
    refreshFeatureFlags: (done: () => void) => done(),
    logFeatureFlagImpression: () => true,
    getFeatureFlag: (id: string) => ({ enabled: id === 'on', getStringProperty: (name: string) => `the ${name}` }),
  });
  const { braze } = setUp(service);
  expect(await braze.getFeatureFlag('on')).toEqual({ title: 'the title', body: 'the body' });
  expect(await braze.getFeatureFlag('off')).toBe(false);

  // The callback is never called now, so only the time limit of one second can end the wait.
  Object.assign(sdk, { refreshFeatureFlags: () => NEVER, getFeatureFlag: () => null });
  const answer = braze.getFeatureFlag('on');
  await vi.advanceTimersByTimeAsync(1000);
  expect(await answer).toBe(false);
});
