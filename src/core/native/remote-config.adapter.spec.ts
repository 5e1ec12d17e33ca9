/*
 * Checks the phone's reader of remote values against a fake native bridge that records each call.
 */
import { TestBed } from '@angular/core/testing';

test('the phone loads the remote values and returns them by key', async () => {
  const answers: Record<string, unknown> = { getAll: { values: { prod_forced_update: { value: '5.2.1' } } } };
  type Bridge = (plugin: string, method: string, options?: unknown) => Promise<unknown>;
  // Methods without an entry in `answers`, here `fetchConfig` and `activate`, resolve with
  // `undefined`.
  const asked = vi.fn<Bridge>(async (_, method) => answers[method]);
  const methods = ['fetchConfig', 'activate', 'getAll'].map((name) => ({ name, rtype: 'promise' }));
  // Objects that an Android phone adds to the page before the app loads.
  const Capacitor = { PluginHeaders: [{ name: 'FirebaseRemoteConfig', methods }], nativePromise: asked };
  Object.assign(window, { androidBridge: {}, Capacitor });
  // Capacitor reads the globals above when its module is first loaded. A static import would run
  // before they are set.
  const { FirebaseRemoteConfig } = await import('./firebase.tokens');
  const reader = TestBed.inject(FirebaseRemoteConfig)!;

  await reader.fetch(10_000);
  expect(asked.mock.calls.map(([, method]) => method)).toEqual(['fetchConfig', 'activate', 'getAll']);
  // The reader takes milliseconds and the plug-in seconds, so 10,000 becomes 10.
  expect(asked.mock.calls[0][2]).toEqual({ minimumFetchIntervalInSeconds: 10 });
  expect([reader.text('prod_forced_update'), reader.text('unknown')]).toEqual(['5.2.1', '']);
});
