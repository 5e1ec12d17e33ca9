import { askAhead } from './app/api/ahead';
import { HOSTING } from './app/settings/local';
import { PRODUCT_IMAGE_ID } from './app/settings/production';
import { TARGET } from './app/settings/target.web';
import { switchApiHost } from './core/settings/build-environment';
import { CoreEnvironment } from './core/settings/core-environment';
import { MissingFile, loadFile } from './core/util/load-file';
import { recoverFile } from './core/util/recover-file';

/** The style sheet and the scripts of the app, in the order in which it needs them. scripts/build.mjs puts their names in here. */
declare const APP_FILES: string[];

// A small file, which runs while the app itself, which is much larger, is still on its way.
const settings = { ...HOSTING.platform, ...TARGET, productImageId: PRODUCT_IMAGE_ID };
switchApiHost(settings);
CoreEnvironment.isKiosk = settings.isKiosk;
document.querySelector('#outline form')?.remove();
// For the app, which is built apart. Its scripts call `loadFile()` instead of `import()`.
Object.assign(globalThis, { loadFile, recoverFile });
const pictures = askAhead(location.pathname, settings).catch(() => []);
void painted()
  .then(() => startApp())
  // Until now they would have taken the line from the app; from now on it has work to do, and the line none.
  .then(async () => (await pictures).forEach((address) => (new Image().src = address)));

/** Once the app is on the device it would begin at once, and nothing would show until it is done. A hidden page draws nothing. */
function painted(): Promise<unknown> {
  const frame = new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return Promise.race([frame, new Promise((done) => setTimeout(done, 100))]);
}

async function startApp(): Promise<void> {
  for (const file of APP_FILES) await loadInAnyCase(file);
}

/** Without these files there is no app, so each of them is requested for as long as the page is open. */
async function loadInAnyCase(file: string): Promise<void> {
  try {
    await loadFile(file);
  } catch (failure) {
    await recoverFile(failure as MissingFile);
    await loadInAnyCase(file);
  }
}
