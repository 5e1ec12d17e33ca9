/*
 * Runs `MParticleBridgeWeb` against a fake of the service's script. `startBridge` begins the
 * initialisation and returns before the script has "loaded", so each test decides whether it
 * arrives or fails. The fake writes its calls to `told`, which the tests compare with the expected
 * reports.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { MParticleBridgeWeb } from './mparticle-bridge.web';

const LINE = { name: 'Fries', sku: 'Fries', cost: 2.5, quantity: 2, attributes: { spicy: 'no' } };

/**
 * What the bridge leaves on `window` for the script to read.
 */
interface Page {
  mParticle: {
    config: { identityCallback(result: unknown): void; rq: (() => void)[]; dataPlan: object };
  };
}

/** Starts the bridge in a browser. `arrive` loads the script, and `told` lists its calls. */
async function startBridge() {
  CoreEnvironment.mParticleScriptUrl = '/customer-data.js';
  const bridge = new MParticleBridgeWeb();
  const mParticleConfig = await bridge.mParticleConfig({ isDevelopmentMode: true, planVersionRequired: true });
  const started = bridge.mParticleInit({ key: 'k', mParticleConfig });
  const script = document.head.querySelector<HTMLScriptElement>('script[src^="/customer-data.js"]')!;
  // Removed so that the query in the next test finds that test's own script. The bridge's
  // `onerror` handler stays attached to the element.
  script.remove();
  const told: unknown[][] = [];
  const record = (call: string) => (...values: unknown[]) => void told.push([call, ...values]); // prettier-ignore
  const user = { getMPID: () => 'mp1', setUserAttribute: record('attribute') };
  type Answer = (result: object) => void;
  // Answers at once, so a login or logout needs no further step in a test.
  const identify = (call: string) => (request: object, answer: Answer) => {
    record(call)(request);
    answer({ getUser: () => user });
  };
  const arrive = () => {
    // Must be read before `Object.assign` below replaces `mParticle`. The queue runs last, because
    // its function picks up the new object from `window`.
    const { config } = (window as unknown as Page).mParticle;
    // Without a current user, the bridge drops calls that set attributes.
    const Identity = { login: identify('login'), logout: identify('logout'), getCurrentUser: () => null };
    const eCommerce = { createProduct: (...values: unknown[]) => values, logProductAction: record('products') };
    Object.assign(window, { mParticle: { logEvent: record('event'), Identity, eCommerce } });
    config.identityCallback({ first: true });
    config.rq.forEach((then) => then());
  };
  return { bridge, script, started, told, arrive };
}

test('reports wait until the script has loaded', async () => {
  const { bridge, script, started, told, arrive } = await startBridge();
  // Version 2 comes from the default data plan, because `planVersionRequired` is set and `planVer`
  // is missing.
  expect(script.getAttribute('src')).toBe('/customer-data.js?env=1&plan_id=master_data_plan&plan_version=2');
  const reported = bridge.logMParticleEvent({ eventName: 'Basket Error', eventType: 8 });
  expect(told).toEqual([]);
  arrive();
  await reported;
  expect(told).toEqual([['event', 'Basket Error', 8, undefined]]);
  // `mParticleInit` resolves with the value given to `identityCallback`, not with the script's
  // object.
  expect(await started).toEqual({ first: true });
});

test('a member is identified by e-mail, and only filled fields become attributes', async () => {
  const { bridge, told, arrive } = await startBridge();
  arrive();
  expect(await bridge.loginMParticleUser({ email: 'ann@example.com', customerId: null })).toEqual({ value: 'mp1' });
  // The empty string and `false` count as not filled and are skipped, while 3 is sent as the text
  // "3".
  const userAttributes = { $firstname: 'Ann', dob: '', accepted_digital_TandC: false, visits: 3 };
  await bridge.registerMParticleUser({ email: 'ann@example.com', customerId: 'c1', userAttributes });
  await bridge.logoutMParticleUser();
  // Without a member, attributes are ignored.
  await bridge.setUserAttribute({ attributeName: 'dob', attributeValue: '1904' });
  expect(told).toEqual([
    ['login', { userIdentities: { email: 'ann@example.com' } }],
    ['login', { userIdentities: { email: 'ann@example.com', customerid: 'c1' } }],
    ['attribute', '$firstname', 'Ann'],
    ['attribute', 'visits', '3'],
    ['logout', { userIdentities: {} }],
  ]);
});

test('a purchase is one action for all its products', async () => {
  const { bridge, told, arrive } = await startBridge();
  arrive();
  const transactionAttributes = { Id: 'r1', Revenue: 5.38, Tax: 0.38 };
  // An empty string in place of attributes has to reach the script as `undefined`.
  const productData = [LINE, { ...LINE, attributes: '' as const }];
  await bridge.submitPurchaseEvent({ productData, customAttributes: { af_currency: 'USD' }, transactionAttributes });
  // Name, SKU, cost and quantity, then five unused places. The attributes follow as the tenth
  // value.
  const record = ['Fries', 'Fries', 2.5, 2, ...Array(5).fill(undefined)];
  const records = [
    [...record, { spicy: 'no' }],
    [...record, undefined],
  ];
  // A single entry for two products shows that the revenue is reported once, not per product.
  expect(told).toEqual([['products', 7, records, { af_currency: 'USD' }, null, transactionAttributes]]);
});

test('without its script, a report fails instead of waiting forever', async () => {
  const { bridge, script, started } = await startBridge();
  // Fails the shared promise, so both the start and a report made afterwards reject.
  script.dispatchEvent(new Event('error'));
  await expect(started).rejects.toThrow('could not be loaded');
  await expect(bridge.logMParticleEvent({ eventName: 'Logged Out', eventType: 8 })).rejects.toThrow();
});
