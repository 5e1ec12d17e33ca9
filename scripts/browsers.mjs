// Lets guests order in Firefox and WebKit as if these were as old as the oldest supported iPhone, on the web site while two
// of its files are lost, and in the phone app. Further arguments are for Playwright.
import { spawnSync } from 'node:child_process';
import { cpSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { additionalFiles, firstFiles, readRecord } from './chunks.mjs';
import { installOtherBrowsers, stop } from './prepare.mjs';
import { missingFeatures } from './supported-browsers.mjs';

const [dist, ...rest] = process.argv.slice(2);
const folder = resolve(dist, 'browsers');

installOtherBrowsers();
rmSync(folder, { recursive: true, force: true });
const ageing = `(${deleteFeatures})(${JSON.stringify(await missingFeatures('ios_saf'))})`;
['web', 'phone'].forEach(copyApp);
const { status } = spawnSync('playwright', ['test', '--config=e2e/browsers', ...rest], {
  stdio: 'inherit',
  env: { ...process.env, BROWSERS: folder, LOST_FILES: filesToLose().join(' ') },
});
process.exitCode = status ?? 1;

/**
 * Copies an app with the address of its own server, because these browsers can't map localhost:3000 to another port. In
 * the copy, `deleteFeatures` runs first.
 */
function copyApp(name, index) {
  const app = join(folder, name);
  const address = `localhost:${Number(process.env['PORT'] ?? 3000) + index}`;
  // The compressed files would still contain the old address.
  cpSync(join(dist, name, 'browser'), app, { recursive: true, filter: (file) => !file.endsWith('.br') });
  for (const file of readdirSync(app).filter((name) => /\.(js|html)$/.test(name))) {
    const text = readFileSync(join(app, file), 'utf8');
    const changed = text
      .replaceAll('localhost:3000', address)
      .replace('<head>', '<head><script src="/ageing.js"></script>');
    writeFileSync(join(app, file), changed);
  }
  writeFileSync(join(app, 'ageing.js'), ageing);
}

/** Runs in the page. Deletes what the oldest supported iPhone lacks, for example `URL.canParse`. */
function deleteFeatures(paths) {
  for (const path of paths) {
    const names = path.split('.');
    const name = names.pop();
    const owner = names.reduce((object, part) => object?.[part], globalThis);
    if (owner) delete owner[name];
  }
}

/**
 * Returns the main file, and one that the bag and the checkout share. The product page, which opens before them,
 * doesn't load it.
 */
function filesToLose() {
  const record = readRecord(join(dist, 'web/stats.json'));
  const [product, bag, checkout] = [
    'location/product/custom-location-product.component.ts',
    'order/bag/custom-bag.component.ts',
    'order/checkout/custom-checkout.module.ts',
  ].map((page) => additionalFiles(record, [`src/app/${page}`]));
  const shared = bag.find((file) => checkout.includes(file) && !product.includes(file));
  return [firstFiles(record).at(-1), shared ?? stop('The bag and the checkout share no file of their own.')];
}
