import { expect, type Page } from '@playwright/test';
import { tabBar } from './guest';

/** Plug-ins and methods that are always simulated. Others behave as in a browser, unless `answers` contains them. */
const PLUGINS = {
  AppsFlyerPlugin: 'addPushNotificationDeepLinkPath initSDK logEvent',
  BrazeBridgePlugin: 'sendJSON',
  FirebaseAnalytics: 'setEnabled setUserId logEvent',
  InAppReview: 'requestReview',
  Keyboard: 'hide',
  MParticleBridgePlugin:
    'logMParticleEvent logMParticlePageView setUserAttribute setUserAttributeList loginMParticleUser logoutMParticleUser ' +
    'registerMParticleUser updateMParticleCart addMParticleProduct removeMParticleProduct submitPurchaseEvent',
  NativeSettings: 'open',
  PunchhHelper: 'getDeviceId getUserAgent',
  PushNotifications: 'checkPermissions requestPermissions register removeAllDeliveredNotifications',
  Radar: 'setUserId setMetadata trackOnce setForegroundServiceOptions startTrip completeTrip cancelTrip stopTracking',
};

const BROWSERS = {
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
  android:
    'Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Mobile Safari/537.36',
};

/** The results by call, such as "PushNotifications.checkPermissions". Other calls return an empty object. */
type Answers = Record<string, object>;

interface Phone {
  calls: { name: string; given: unknown }[];
  answers: Answers;
  listeners: Record<string, ((told: object) => void) | undefined>;
}

interface PhonePage {
  phone: Phone;
}

/** Runs the page as the phone app, whose plug-ins return `answers`. Must be called before the page is opened. */
export async function simulatePhone(page: Page, system: keyof typeof BROWSERS, answers: Answers = {}) {
  const named = Object.keys(answers).map((name) => name.split('.'));
  const listed = Object.entries(PLUGINS).flatMap(([plugin, names]) => names.split(' ').map((name) => [plugin, name]));
  await page.addInitScript(playPhone, { system, userAgent: BROWSERS[system], methods: [...listed, ...named], answers });
  return {
    /** Returns the parameters of each call with this name, in order. */
    calls: (name: string) =>
      page.evaluate((wanted) => {
        const { calls } = (window as unknown as PhonePage).phone;
        return calls.filter((call) => call.name === wanted).map(({ given }) => given);
      }, name),
    /** Changes the results of later calls. */
    answer: (changed: Answers) =>
      page.evaluate((given) => void Object.assign((window as unknown as PhonePage).phone.answers, given), changed),
    /** Emits an event, such as "PushNotifications.registration". */
    emit: (event: string, told: object = {}) =>
      page.evaluate((given) => (window as unknown as PhonePage).phone.listeners[given.event]?.(given.told), {
        event,
        told,
      }),
    /** Simulates that the guest returns to the app. */
    returnToApp: () => page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange'))),
  };
}

/** Opens the app for the first time, continues as a guest and opens the finder. */
export async function beginAsGuest(page: Page) {
  await page.goto('/');
  await page.getByText('Continue as Guest').click();
  await tabBar(page).filter({ hasText: 'Order' }).click();
}

/** Closes the review dialog, which opens over the confirmation after an order. */
export async function closeReview(page: Page) {
  const review = page.locator('app-app-review-modal');
  const close = review.getByRole('button', { name: 'Close' }).first();
  await expect(close).toBeVisible();
  // A dialog that opens by itself ignores the first clicks. Playwright would then scroll its slides.
  await expect(page.locator('ion-modal[data-taps]')).toHaveCount(0);
  await close.click();
  await review.waitFor({ state: 'hidden' });
}

interface Play {
  system: string;
  userAgent: string;
  methods: string[][]; // pairs of plug-in and method
  answers: Answers;
}

/** Runs in the page before the app, so it can't use anything else in this file. */
function playPhone({ system, userAgent, methods, answers }: Play) {
  const phone: Phone = { calls: [], answers, listeners: {} };
  const listening = ['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' }));
  const native = {
    PluginHeaders: [...new Set(methods.map(([plugin]) => plugin))].map((name) => {
      const own = methods.filter(([plugin]) => plugin === name);
      return { name, methods: [...own.map(([, method]) => ({ name: method, rtype: 'promise' })), ...listening] };
    }),
    nativePromise: async (plugin: string, method: string, given: unknown) => {
      const name = `${plugin}.${method}`;
      phone.calls.push({ name, given });
      return phone.answers[name] ?? {};
    },
    nativeCallback: async (plugin: string, method: string, given: { eventName: string }, emit: () => void) => {
      phone.listeners[`${plugin}.${given.eventName}`] = method === 'addListener' ? emit : undefined;
      return given.eventName;
    },
  };
  Object.defineProperty(navigator, 'userAgent', { value: userAgent });
  Object.assign(window, { phone, Capacitor: native, CapacitorCustomPlatform: { name: system } });
}
