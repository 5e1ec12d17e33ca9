// npm run bench: how long the app's inner works take. It prints figures and judges none, since a machine may be busy.
import { spawnSync } from 'node:child_process';
import { NG, checkNode, install, stop } from './prepare.mjs';

checkNode();
install();
const options = ['--watch=false', '--ts-config=tsconfig.bench.json', '--include=src/app/app.bench.ts'];
const args = [NG, 'test', ...options];
const { status, stdout } = spawnSync(process.execPath, args, {
  encoding: 'utf8',
  stdio: ['ignore', 'pipe', 'inherit'],
});
const rows = stdout.split('\n').flatMap((line) => line.split('▸ ').slice(1));
console.log(rows.join('\n'));
if (status !== 0) stop(`The measuring broke off:\n${stdout}`);

// After the packages are there: it needs one of them.
const { firstCards } = await import('./bench-menu.mjs');
const { middle, slowest } = await firstCards();
const figure = `${middle.toFixed(0)} ms (${slowest.toFixed(0)} ms)`;
console.log(`${'the first cards of a menu of 200 products, after its data'.padEnd(62)}${figure.padStart(24)}   150 ms`);
