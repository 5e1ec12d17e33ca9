import { askAhead } from './app/api/ahead';
import { HOSTING } from './app/settings/local';
import { PRODUCT_IMAGE_ID } from './app/settings/production';
import { TARGET } from './app/settings/target.web';
import { switchApiHost } from './core/settings/build-environment';

/** The scripts of the app, in the order in which they have to run. scripts/build.mjs puts their names in here. */
declare const APP_FILES: string[];

// A small file, which runs while the app itself, which is much larger, is still on its way.
const settings = { ...HOSTING.platform, ...TARGET, productImageId: PRODUCT_IMAGE_ID };
switchApiHost(settings);
const pictures = askAhead(location.pathname, settings).catch(() => []);
void painted()
  .then(() => fetchApp())
  // Until now they would have taken the line from the app; from now on it has work to do, and the line none.
  .then(async () => (await pictures).forEach((address) => (new Image().src = address)));

/** Once the app is on the device it would begin at once, and nothing would show until it is done. A hidden page draws nothing. */
function painted(): Promise<unknown> {
  const frame = new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return Promise.race([frame, new Promise((done) => setTimeout(done, 100))]);
}

/** On a bad line it may take a few tries. */
async function fetchApp(triesLeft = 5): Promise<void> {
  try {
    for (const file of APP_FILES) await import(file);
  } catch (failure) {
    console.error(failure);
    if (!triesLeft) return;
    await new Promise((done) => setTimeout(done, 2000));
    await fetchApp(triesLeft - 1);
  }
}
