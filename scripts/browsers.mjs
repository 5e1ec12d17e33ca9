// Lets a guest order in Firefox and WebKit, while two files of the app are lost. Further arguments are for Playwright.
import { spawnSync } from 'node:child_process';
import { cpSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { additionalFiles, firstFiles, readRecord } from './chunks.mjs';
import { installOtherBrowsers, stop } from './prepare.mjs';

const [built, ...rest] = process.argv.slice(2);
const folder = resolve(built, '../browsers');

installOtherBrowsers();
rmSync(folder, { recursive: true, force: true });
copyApp();
const { status } = spawnSync('playwright', ['test', '--config=e2e/browsers', ...rest], {
  stdio: 'inherit',
  env: { ...process.env, BROWSERS: folder, LOST_FILES: filesToLose().join(' ') },
});
process.exitCode = status ?? 1;

/** Copies the app with the address of its own server, because these browsers can't map localhost:3000 to another port. */
function copyApp() {
  const app = join(folder, 'app');
  const address = `localhost:${process.env['PORT'] ?? 3000}`;
  // The compressed files would still contain the old address.
  cpSync(join(built, 'browser'), app, { recursive: true, filter: (file) => !file.endsWith('.br') });
  for (const name of readdirSync(app).filter((file) => file.endsWith('.js'))) {
    const code = readFileSync(join(app, name), 'utf8');
    writeFileSync(join(app, name), code.replaceAll('localhost:3000', address));
  }
}

/**
 * Returns the main file, and one that the bag and the checkout share. The product page, which opens before them,
 * doesn't load it.
 */
function filesToLose() {
  const record = readRecord(join(built, 'stats.json'));
  const [product, bag, checkout] = [
    'location/product/custom-location-product.component.ts',
    'order/bag/custom-bag.component.ts',
    'order/checkout/custom-checkout.module.ts',
  ].map((page) => additionalFiles(record, [`src/app/${page}`]));
  const shared = bag.find((file) => checkout.includes(file) && !product.includes(file));
  return [firstFiles(record).at(-1), shared ?? stop('The bag and the checkout share no file of their own.')];
}
