/*
 * Runs the browser's reader against fake modules held in a data URL, so the test needs no network.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { WebRemoteConfig } from './remote-config.web';

/** Both modules in one. The file name, appended to the URL, becomes a comment. */
const MODULES = `data:text/javascript,${encodeURIComponent(`
  export const initializeApp = (options) => options;
  export const getRemoteConfig = (options) => ({ settings: { minimumFetchIntervalMillis: 43200000 }, options });
  export const fetchAndActivate = async (config) => (config.ready = true);
  export const getValue = (config, key) => ({ asString: () => JSON.stringify([key, config]) });
  //`)}`;

test('a browser reads the remote values through the modules of the service', async () => {
  Object.assign(CoreEnvironment, { firebaseModulesUrl: MODULES, firebaseInitOptions: { apiKey: 'k' } });
  const reader = new WebRemoteConfig();
  // Before the first fetch, a key gives an empty text instead of an error.
  expect(reader.text('terms')).toBe('');
  await reader.fetch(10_000);
  const config = { settings: { minimumFetchIntervalMillis: 10_000 }, options: { apiKey: 'k' }, ready: true };
  // The fake `getValue` returns its key and config as JSON. One comparison thus shows that 10,000
  // replaced the interval of 43,200,000, that the options were passed on and that the activation
  // ran.
  expect(JSON.parse(reader.text('terms'))).toEqual(['terms', config]);
});
