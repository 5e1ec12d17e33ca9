/*
 * Answers requests with a challenge and checks how the interceptor obtains a clearance and sends
 * them again. The settings choose the way: an overlay if the platform has the page's own host, a
 * redirect if it has another, and an in-app browser on the phone. The tests control the end of
 * each challenge themselves, through a promise or the browser's events.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController } from '@angular/common/http/testing';
import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject, firstValueFrom } from 'rxjs';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { CloudflareManagedChallengeInterceptor } from './cloudflare-managed-challenge.interceptor';
import { httpThrough } from './http-fixture';
import { storedClearance } from './native-clearance';
import { TurnstileOverlay } from './turnstile-overlay.service';

const goTo = vi.fn();

/** Records the navigation instead of leaving the page. */
@Injectable({ providedIn: 'root' })
class Tested extends CloudflareManagedChallengeInterceptor {
  protected override readonly goTo = goTo;
}

const obtainClearance = vi.fn();
const open = vi.fn();
const close = vi.fn();
let loadStart: Subject<string>;
let exit: Subject<void>;
let server: HttpTestingController;

beforeEach(() => {
  for (const fake of [goTo, obtainClearance, open, close]) fake.mockReset();
  // New subjects for each test, so that no subscription from an earlier test receives its events.
  [loadStart, exit] = [new Subject(), new Subject()];
  open.mockReturnValue({ loadStart, exit, close });
  Object.assign(CoreEnvironment, {
    apiBaseUrl: `${location.origin}/api`,
    enableCloudflareManagedChallengeInterceptor: true,
    enableCloudflareTurnstile: true,
    cloudflareTurnstileSiteKey: 'key',
  });
  server = httpThrough(
    Tested,
    { provide: InAppBrowser, useValue: { open } },
    { provide: TurnstileOverlay, useValue: { obtainClearance } },
  );
});

/**
 * Waits for a timer, so that pending promise callbacks, such as those that send a request again,
 * have run.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve));
const get = (name: string) => firstValueFrom(TestBed.inject(HttpClient).get(`${CoreEnvironment.apiBaseUrl}/${name}`));

/**
 * Fails the test unless exactly one such request is waiting. Returns the request, so that a test
 * can inspect how it was sent.
 */
function challenge(name: string) {
  const call = server.expectOne(`${CoreEnvironment.apiBaseUrl}/${name}`);
  call.flush('', { status: 403, statusText: 'Challenge', headers: { 'cf-mitigated': 'challenge' } });
  return call.request;
}

test('challenged requests share one clearance and are sent again', async () => {
  let pass = () => {};
  obtainClearance.mockReturnValue(new Promise<void>((resolve) => (pass = resolve)));
  const ended = vi.fn();
  window.addEventListener('turnstile_complete', ended, { once: true });
  const [menu, bag] = [get('menu'), get('bag')];
  challenge('menu');
  challenge('bag');
  // Both requests are challenged before the clearance is there, so the second must wait for the
  // first one's overlay instead of opening another.
  expect(obtainClearance).toHaveBeenCalledOnce();
  expect(sessionStorage.getItem('turnstile_active')).toBe('true');

  pass();
  await turn();
  expect(ended.mock.lastCall?.[0].detail).toEqual({ success: true });
  expect(sessionStorage.getItem('turnstile_active')).toBeNull();
  server.expectOne(`${CoreEnvironment.apiBaseUrl}/menu`).flush('food');
  expect(await menu).toBe('food');
  // A request is sent again only once. If that attempt is challenged too, the caller gets the 403
  // and no further clearance is requested, otherwise this could go on forever.
  challenge('bag');
  await expect(bag).rejects.toMatchObject({ status: 403 });
  expect(obtainClearance).toHaveBeenCalledOnce();
});

test('a page of another host sends cookies and leaves for the challenge', async () => {
  CoreEnvironment.apiBaseUrl = 'http://platform.example/api';
  const menu = get('menu');
  expect(challenge('menu').withCredentials).toBe(true);
  await expect(menu).rejects.toMatchObject({ status: 403 });
  const back = encodeURIComponent(btoa(location.href));
  // The redirect address is at the root of the platform's host, without "/api", and carries the
  // current page in Base64.
  expect(goTo).toHaveBeenCalledExactlyOnceWith(`http://platform.example/managed-challenge-redirect?url=${back}`);
});

describe('on the phone', () => {
  beforeEach(() => {
    // Runs after the outer beforeEach, so it overrides the address on the page's own host that was
    // set there.
    Object.assign(CoreEnvironment, {
      apiBaseUrl: 'http://platform.example/api',
      isMobileApp: true,
      enableNativeHTTP: true,
    });
  });

  test('accepts a clearance only from the platform’s own page', async () => {
    const menu = get('menu');
    challenge('menu');
    expect(open.mock.lastCall?.[0]).toContain(encodeURIComponent(btoa('http://platform.example/hello')));
    // The first address has the right path on the wrong host, the second has the right host but
    // "hello" only in its query. Neither may close the browser or count as a clearance.
    loadStart.next('https://evil.example/hello#px=stolen');
    loadStart.next('http://platform.example/news?say=hello');
    expect(close).not.toHaveBeenCalled();
    loadStart.next('http://platform.example/hello#user-agent=Demo&px=1');
    await turn();
    expect(close).toHaveBeenCalledOnce();
    // The fragment "user-agent=Demo&px=1" is taken apart: the user agent is stored separately, and
    // the rest becomes the cookie "px=1; ".
    expect(storedClearance()).toEqual({ cookie: 'px=1; ', userAgent: 'Demo', extraHeaders: '' });
    server.expectOne('http://platform.example/api/menu').flush('food');
    expect(await menu).toBe('food');
  });

  test.each([
    ['fails', () => loadStart.next('http://platform.example/cf_fail')],
    ['is closed', () => exit.next()],
  ])('when the challenge %s, the waiting request fails, and the next one tries again', async (_, end) => {
    // The second round shows that a failed clearance isn't kept: the browser opens again, so
    // `open` has been called once after the first round and twice after the second.
    for (const times of [1, 2]) {
      const menu = get('menu');
      challenge('menu');
      end();
      await expect(menu).rejects.toThrow('Unable to obtain challenge clearance');
      expect(open).toHaveBeenCalledTimes(times);
    }
  });
});
