/*
 * Loads Firebase's modules at run time and keeps a function that reads values from the resulting
 * config. `fetch` must finish before `text` returns anything but an empty string.
 */
import { CoreEnvironment } from '../settings/core-environment';
import type { RemoteConfigReader } from './remote-config.adapter';

const MODULES = 'https://www.gstatic.com/firebasejs/12.19.0/';

/** The used parts of Firebase's two modules. */
interface Firebase {
  initializeApp(options: object): object;
  getRemoteConfig(app: object): RemoteConfig;
  fetchAndActivate(config: RemoteConfig): Promise<boolean>;
  getValue(config: RemoteConfig, key: string): { asString(): string };
}
interface RemoteConfig {
  settings: { minimumFetchIntervalMillis: number };
}

/** Reads the values with Firebase's modules, which store them between visits. The first fetch loads the modules. */
export class WebRemoteConfig implements RemoteConfigReader {
  private read?: (key: string) => string;

  async fetch(minimumInterval?: number): Promise<void> {
    const folder = CoreEnvironment.firebaseModulesUrl ?? MODULES;
    const modules = ['app', 'remote-config'].map((name) => import(/* @vite-ignore */ `${folder}firebase-${name}.js`));
    // The results are taken by position, so they must keep the order of the names above.
    const [{ initializeApp }, { getRemoteConfig, fetchAndActivate, getValue }]: Firebase[] = await Promise.all(modules);
    const config = getRemoteConfig(initializeApp(CoreEnvironment.firebaseInitOptions ?? {}));
    // This setting is in milliseconds, so nothing is converted. An interval of 0 is passed on too.
    if (minimumInterval !== undefined) config.settings.minimumFetchIntervalMillis = minimumInterval;
    await fetchAndActivate(config);
    // Set only after the activation, so a failed first fetch leaves `text` empty and a failed
    // later one keeps the previous function.
    this.read = (key) => getValue(config, key).asString();
  }

  text(key: string): string {
    return this.read?.(key) ?? '';
  }
}
