// What a guest fetches before the first page, and what opening each other page adds, shared parts included. Fails over a limit.
import { fetchedFor, firstFiles, lazySources, readOutputs } from './chunks.mjs';
import { PAGE_LIMIT } from './join.mjs';

const FIRST_LIMIT = 900_000;

const outputs = readOutputs(process.argv[2] ?? 'dist/web/stats.json');
const styles = Object.keys(outputs).filter((file) => /^styles-.*\.css$/.test(file));
tell('the start of the app', [...firstFiles(outputs), ...styles], FIRST_LIMIT);

const pages = lazySources(outputs).filter((source) => source.startsWith('src/app/'));
if (!pages.length) throw new Error('No lazily loaded page found: has the build changed its file names?');
// The toolkit shows every control at once, and only to us.
for (const page of pages)
  tell(page, fetchedFor(outputs, [page]), page.startsWith('src/app/dev/') ? Infinity : PAGE_LIMIT);

function tell(what, files, limit) {
  const bytes = files.reduce((sum, file) => sum + outputs[file].bytes, 0);
  const tooLarge = bytes > limit;
  console.log(`${(bytes / 1000).toFixed(0).padStart(5)} kB  ${what}${tooLarge ? `  ← over ${limit / 1000} kB` : ''}`);
  if (tooLarge) process.exitCode = 1;
}
