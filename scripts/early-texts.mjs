// Fails if code can run before its texts are loaded. Later features, pages and dialogs import page-translations.ts.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DefaultTranslations } from '../src/core/i18n/default-translations.ts';
import { additionalFiles, firstFiles, readRecord } from './chunks.mjs';
import { stop } from './prepare.mjs';

const PAGE_TEXTS = 'src/core/i18n/page-translations.ts';
/** Loads the code of the next pages, but doesn't open them. */
const PRELOADER = 'src/app/next-pages.service.ts';

const record = readRecord(join(process.argv[2] ?? 'dist/web', 'stats.json'));
const earlyKeys = keysOf(DefaultTranslations);
await import(`../${PAGE_TEXTS}`);
const lateKeys = keysOf(DefaultTranslations).filter((key) => !earlyKeys.includes(key));

const faults = [...earlySources()].flatMap((source) => {
  const keys = lateKeys.filter(readBy(source));
  return keys.length ? `  ${source}: ${keys.join(', ')}` : [];
});
if (faults.length)
  stop(
    `These files can run before their texts are there. Move the texts to default-translations.ts if a first page needs them. ` +
      `Otherwise import page-translations.ts in the page or dialog:\n\n${faults.join('\n')}`,
  );
console.log(`The first pages have all their texts. ${lateKeys.length} other texts come with later pages.`);

function keysOf(table, group = '') {
  return Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'string' ? group + name : keysOf(value, `${group}${name}.`),
  );
}

/**
 * Returns the sources that can run before the texts of later pages: the start, and the code that it loads without them.
 */
function earlySources() {
  const sourcesIn = (files) => files.flatMap((file) => Object.keys(record.outputs[file].inputs));
  const early = new Set(sourcesIn(firstFiles(record)).filter((source) => source !== PRELOADER));
  // The loop also visits the sources that are added meanwhile.
  for (const source of early) {
    for (const { path, kind } of record.inputs[source]?.imports ?? []) {
      if (kind !== 'dynamic-import' || !path.startsWith('src/')) continue;
      const loaded = sourcesIn(additionalFiles(record, [path]));
      if (!loaded.includes(PAGE_TEXTS)) loaded.forEach((file) => early.add(file));
    }
  }
  return [...early].filter((source) => source.startsWith('src/'));
}

/**
 * Returns a function that checks whether the source or its template contains a key, as a whole or in parts, as in
 * `texts('Common.Labels')` and `text('Okay')`.
 */
function readBy(source) {
  const template = source.replace(/\.ts$/, '.html');
  const code = [source, template].map((file) => (existsSync(file) ? readFileSync(file, 'utf8') : '')).join('\n');
  const names = new Set(code.match(/(?<=['"`.}])[\w&-][\w&. -]*?(?=\.?(['"`]|\$\{))/g));
  // A `Texts` function from another file may already include the group.
  const isGroup = (name) => names.has(name) || /: Texts\b/.test(code);
  const isRead = (key) =>
    names.has(key) ||
    [...key.matchAll(/\./g)].some(({ index }) => isGroup(key.slice(0, index)) && isRead(key.slice(index + 1)));
  return isRead;
}
