import { requestEarly } from './app/api/ahead';
import { HOSTING } from './app/settings/local';
import { PRODUCT_IMAGE_ID } from './app/settings/production';
import { TARGET } from './app/settings/target.web';
import { switchApiHost } from './core/settings/build-environment';
import { CoreEnvironment } from './core/settings/core-environment';
import { MissingFile, loadFile } from './core/util/load-file';
import { recoverFile } from './core/util/recover-file';

/** The app's style sheet and scripts, in loading order. scripts/build.mjs inserts their names. */
declare const APP_FILES: string[];

// This small file runs while the much larger app is still loading.
const settings = { ...HOSTING.platform, ...TARGET, productImageId: PRODUCT_IMAGE_ID };
switchApiHost(settings);
CoreEnvironment.isKiosk = settings.isKiosk;
document.querySelector('#outline > form')?.remove();
const search = document.querySelector<HTMLFormElement>('#outline .search');
// Enter and the button search for the text as soon as the app has started, unless the guest changes the text until then.
search?.addEventListener('submit', () => (search.dataset['text'] = search.querySelector('input')!.value));
// The app is built separately, and calls `loadFile()` instead of `import()`.
Object.assign(globalThis, { loadFile, recoverFile });
const pictures = requestEarly(location.pathname, settings).catch(() => []);
void waitForOutline()
  .then(() => startApp())
  // Load the pictures only now, because earlier they would have delayed the app's files.
  .then(async () => (await pictures).forEach((address) => (new Image().src = address)));

/**
 * Waits until the outline is visible. Otherwise a cached app would start at once, with an empty screen until it is
 * ready. The time limit is for hidden pages, which aren't rendered.
 */
function waitForOutline(): Promise<unknown> {
  const frame = new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return Promise.race([frame, new Promise((done) => setTimeout(done, 100))]);
}

async function startApp(): Promise<void> {
  for (const file of APP_FILES) await loadUntilDone(file);
}

/** Without these files there is no app, so each of them is requested until it is loaded. */
async function loadUntilDone(file: string): Promise<void> {
  try {
    await loadFile(file);
  } catch (failure) {
    await recoverFile(failure as MissingFile);
    await loadUntilDone(file);
  }
}
