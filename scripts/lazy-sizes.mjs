// What opening a lazily loaded page fetches beyond the first page, shared parts included; fails over the limit.
import { codeOf, lazySources, readOutputs } from './chunks.mjs';

const LIMIT = 250_000;
const outputs = readOutputs(process.argv[2] ?? 'dist/web/stats.json');
const pages = lazySources(outputs);
if (!pages.length) throw new Error('No lazily loaded page found: has the build changed its file names?');

for (const page of pages) {
  const bytes = codeOf(outputs, page).reduce((sum, file) => sum + outputs[file].bytes, 0);
  // The toolkit shows every control at once, and only to us.
  const tooLarge = bytes > LIMIT && !page.startsWith('src/app/dev/');
  console.log(`${(bytes / 1000).toFixed(0).padStart(5)} kB  ${page}${tooLarge ? '  ← over 250 kB' : ''}`);
  if (tooLarge) process.exitCode = 1;
}
