import { EarlyMenu, requestEarly } from './app/api/ahead';
import { openEarlySearch, storeEarlySearch } from './app/location/early-search';
import {
  loadFirstPictures,
  openEarlyLinks,
  showBreakfastHours,
  showFirstDishes,
} from './app/location/menu/first-dishes';
import { PRODUCT_IMAGE_ID } from './app/settings/production';
import { TARGET } from './app/settings/target.web';
import { watchTaps } from './app/shell/taps';
import { switchApiHost } from './core/settings/build-environment';
import { CoreEnvironment } from './core/settings/core-environment';
import { MissingFile, loadFile } from './core/util/load-file';
import { recoverFile } from './core/util/recover-file';

// scripts/build.mjs inserts these values.
/** The app's style sheet and scripts, in loading order. */
declare const APP_FILES: [styles: string, ...scripts: string[]];
declare const PLATFORM: { apiBaseUrl: string; apiClientId: string };

// This small file runs while the much larger app is still loading.
const settings = { ...PLATFORM, ...TARGET };
switchApiHost(settings);
CoreEnvironment.isKiosk = settings.isKiosk;
document.querySelector('#outline > form')?.remove();
// The app is built separately, and calls `loadFile()` instead of `import()`.
Object.assign(globalThis, { loadFile, recoverFile });
watchTaps();
showBreakfastHours();
openEarlyLinks();
openEarlySearch();
const menu = requestEarly(location.pathname, settings).catch(() => undefined);
void waitForOutline().then(() => startApp());

/**
 * Waits until the outline is visible. Otherwise a cached app would start at once, with an empty screen until it is
 * ready. The time limit is for hidden pages, which aren't rendered.
 */
function waitForOutline(): Promise<unknown> {
  const frame = new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return Promise.race([frame, new Promise((done) => setTimeout(done, 100))]);
}

async function startApp(): Promise<void> {
  const [styles, ...scripts] = APP_FILES;
  await loadUntilDone(styles);
  // The dishes need the styles.
  withMenu(showFirstDishes);
  for (const file of scripts) await loadUntilDone(file);
  // Load the pictures only now, because earlier they would have delayed the app's files.
  withMenu((found) => loadFirstPictures(found, PRODUCT_IMAGE_ID));
}

/** Calls `step` when the menu is there. After a failure, the outline keeps its grey cards. */
function withMenu(step: (menu: EarlyMenu) => void): void {
  menu.then((found) => found && step(found)).catch(() => undefined);
}

/** Without these files there is no app, so each of them is requested until it is loaded. */
async function loadUntilDone(file: string): Promise<void> {
  try {
    await loadFile(file);
  } catch (failure) {
    await recoverFile(failure as MissingFile, { beforeReload: storeEarlySearch });
    await loadUntilDone(file);
  }
}
