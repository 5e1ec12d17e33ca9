// npm run bench: prints how long parts of the app take. Slow results aren't failures, because the machine may be busy.
import { spawnSync } from 'node:child_process';
import { NG, checkNode, install, stop } from './prepare.mjs';

checkNode();
install();
const options = ['--watch=false', '--ts-config=tsconfig.bench.json', '--include=src/app/app.bench.ts'];
const args = [NG, 'test', ...options];
/**
 * Standard output is captured for the rows below, while errors appear at once.
 */
const { status, stdout } = spawnSync(process.execPath, args, {
  encoding: 'utf8',
  stdio: ['ignore', 'pipe', 'inherit'],
});
/**
 * A line gives one row for each `▸ ` in it, and none without it: `a ▸ b` gives `b`.
 */
const rows = stdout.split('\n').flatMap((line) => line.split('▸ ').slice(1));
console.log(rows.join('\n'));
// Comes after the rows, so that finished measurements are still printed. A process ended by a
// signal has the status null, which counts as broken off, too.
if (status !== 0) stop(`The measuring broke off:\n${stdout}`);

// These modules are imported after `install()`, because they need one of the packages.
const { withBuiltApp } = await import('./bench-browser.mjs');
const { measureFirstCards, measureOtherCategory } = await import('./bench-menu.mjs');
const { countRoundTrips } = await import('./bench-trips.mjs');
/**
 * Nothing compares `figure` with `limit`; both are only printed.
 */
const row = (what, figure, limit) => console.log(`${what.padEnd(62)}${String(figure).padStart(24)}   ${limit}`);

// The measurements share one server and run one after another, because parallel ones would slow
// each other down.
await withBuiltApp(async (port) => {
  const { middle, slowest } = await measureFirstCards(port);
  const cards = `${middle.toFixed(0)} ms (${slowest.toFixed(0)} ms)`;
  row('the first cards of a menu of 200 products, after its data', cards, '150 ms');

  const tap = await measureOtherCategory(port);
  // The parentheses hold the quickest time here, but the slowest for the first cards.
  const taps = `${tap.middle.toFixed(0)} ms (${tap.quickest.toFixed(0)} ms)`;
  row('another category, first tap, on a device four times slower', taps, '100 ms');

  const { files, typing, finder, menu, again, withBag, codeAgain, order } = await countRoundTrips(port);
  row('round trips, first visit: the guest can type; finder is there', `${typing}; ${finder}`, '1; 2');
  row('  the guest can read the first dish on the menu', menu, '5');
  row('files of code that the first visit to the finder asks for', files, '');
  row('second visit: requests for code; round trips of the finder', `${codeAgain}; ${again}`, '1; 1');
  row('  the same with an order begun the last time', withBag, '1');
  // Requests that end between two steps aren't in the sum, because `countOrderTrips()` lets them
  // finish before each tap.
  const sum = order.reduce((total, { trips }) => total + trips, 0);
  row('round trips waited for after the taps of a whole order', sum, '14');
  for (const { name, trips } of order) row(`  ${name}`, trips, '');
});
