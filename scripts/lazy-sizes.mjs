// What opening a lazily loaded page fetches beyond the first page, shared parts included; fails over the limit.
import { readFileSync } from 'node:fs';

const LIMIT = 250_000;
const { outputs } = JSON.parse(readFileSync(process.argv[2] ?? 'dist/web/stats.json', 'utf8'));

const reach = (file, seen = new Set()) => {
  if (seen.has(file) || !outputs[file]) return seen;
  seen.add(file);
  for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') reach(path, seen);
  return seen;
};
const first = new Set(
  Object.keys(outputs)
    .filter((file) => /^(main|polyfills)-.*\.js$/.test(file))
    .flatMap((file) => [...reach(file)]),
);
const pages = Object.entries(outputs).filter(
  ([file, { entryPoint }]) => /^src\/app\//.test(entryPoint ?? '') && !first.has(file),
);
if (!pages.length) throw new Error('No lazily loaded page found: has the build changed its file names?');

for (const [file, { entryPoint }] of pages) {
  const bytes = [...reach(file)].filter((part) => !first.has(part)).reduce((sum, part) => sum + outputs[part].bytes, 0);
  // The toolkit shows every control at once, and only to us.
  const tooLarge = bytes > LIMIT && !entryPoint.startsWith('src/app/dev/');
  console.log(`${(bytes / 1000).toFixed(0).padStart(5)} kB  ${entryPoint}${tooLarge ? '  ← over 250 kB' : ''}`);
  if (tooLarge) process.exitCode = 1;
}
