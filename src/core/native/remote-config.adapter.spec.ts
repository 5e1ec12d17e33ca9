import { TestBed } from '@angular/core/testing';

test('the phone fetches the remote values and tells them by their keys', async () => {
  const answers: Record<string, unknown> = { getAll: { values: { prod_forced_update: { value: '5.2.1' } } } };
  type Bridge = (plugin: string, method: string, options?: unknown) => Promise<unknown>;
  const asked = vi.fn<Bridge>(async (_, method) => answers[method]);
  const methods = ['fetchConfig', 'activate', 'getAll'].map((name) => ({ name, rtype: 'promise' }));
  // What an Android phone puts into the page before the app's code loads.
  const Capacitor = { PluginHeaders: [{ name: 'FirebaseRemoteConfig', methods }], nativePromise: asked };
  Object.assign(window, { androidBridge: {}, Capacitor });
  const { FirebaseRemoteConfig } = await import('./firebase.tokens');
  const reader = TestBed.inject(FirebaseRemoteConfig)!;

  await reader.fetch(10_000);
  expect(asked.mock.calls.map(([, method]) => method)).toEqual(['fetchConfig', 'activate', 'getAll']);
  expect(asked.mock.calls[0][2]).toEqual({ minimumFetchIntervalInSeconds: 10 });
  expect([reader.text('prod_forced_update'), reader.text('unknown')]).toEqual(['5.2.1', '']);
});
