// Prints the size of the app's start, and what each page adds to it, including shared files. Fails if a limit is
// exceeded.
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { additionalFiles, lazySources, readRecord } from './chunks.mjs';
import { stop } from './prepare.mjs';

const FIRST_LIMIT = 950_000;
const PAGE_LIMIT = 250_000;

const folder = process.argv[2] ?? 'dist/web';
const record = readRecord(join(folder, 'stats.json'));

// This document loads only the start of the app.
const start = readFileSync(join(folder, 'browser/page.html'), 'utf8').matchAll(
  /(?<=(src|href)=")[\w-]+\.(js|css)(?=")/g,
);
const first = [...start].map(([file]) => file);
const pages = lazySources(record).filter((source) => source.startsWith('src/app/'));
if (!first.length || !pages.length) stop('The build names no start or no page where they are looked for.');

if (checkSize('the start of the app', first, FIRST_LIMIT))
  console.log(`          Its largest files of our own:\n${largestSources(first)}`);
// The developer pages have no limit, because guests don't open them.
for (const page of pages)
  checkSize(page, additionalFiles(record, [page]), page.startsWith('src/app/dev/') ? Infinity : PAGE_LIMIT);
if (process.exitCode)
  stop(
    'Guests wait for all this code. Load what they need later only then: docs/how-we-build.md says how, at "load code" ' +
      'and "start what the first page doesn\'t need". If they need everything at once, raise the limit in ' +
      'scripts/lazy-sizes.mjs and in the README.',
  );

function checkSize(what, files, limit) {
  const bytes = files.reduce((sum, file) => sum + statSync(join(folder, 'browser', file)).size, 0);
  const tooLarge = bytes > limit;
  console.log(`${(bytes / 1000).toFixed(0).padStart(5)} kB  ${what}${tooLarge ? `  ← over ${limit / 1000} kB` : ''}`);
  if (tooLarge) process.exitCode = 1;
  return tooLarge;
}

/** Returns our own source files that are largest in these scripts. */
function largestSources(scripts) {
  const sources = scripts.flatMap((script) => Object.entries(record.outputs[script]?.inputs ?? {}));
  const own = sources.filter(([source]) => source.startsWith('src/'));
  const sizes = own.map(([source, { bytesInOutput }]) => ({ source, kB: bytesInOutput / 1000 }));
  const largest = sizes.sort((one, other) => other.kB - one.kB).slice(0, 10);
  return largest.map(({ source, kB }) => `${kB.toFixed(0).padStart(12)} kB  ${source}`).join('\n');
}
