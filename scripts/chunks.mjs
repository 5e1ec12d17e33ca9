// Which files of a build belong to what, by the record that "ng build --stats-json" leaves.
import { readFileSync } from 'node:fs';

export const readOutputs = (path) => JSON.parse(readFileSync(path, 'utf8')).outputs;

/** The file and all that it can't do without. */
function reach(outputs, file, seen = new Set()) {
  if (seen.has(file) || !outputs[file]) return seen;
  seen.add(file);
  for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') reach(outputs, path, seen);
  return seen;
}

const firstFiles = (outputs) =>
  new Set(
    Object.keys(outputs)
      .filter((file) => /^(main|polyfills)-.*\.js$/.test(file))
      .flatMap((file) => [...reach(outputs, file)]),
  );

/** The files that opening a page fetches beyond those of the start. The page is named by its source. */
export function codeOf(outputs, source) {
  const file = Object.keys(outputs).find((name) => name.endsWith('.js') && outputs[name].inputs[source]);
  if (!file) throw new Error(`The build has no file with ${source}.`);
  const first = firstFiles(outputs);
  return [...reach(outputs, file)].filter((part) => !first.has(part));
}

/** What is imported only when it is needed: where a join of files keeps no entry's name, its own source says what it is. */
export function lazySources(outputs) {
  const lazy = new Set(
    Object.values(outputs).flatMap(({ imports }) =>
      imports.filter(({ kind }) => kind === 'dynamic-import').map(({ path }) => path),
    ),
  );
  const first = firstFiles(outputs);
  return [...lazy]
    .filter((file) => outputs[file] && !first.has(file))
    .map((file) => outputs[file].entryPoint ?? Object.keys(outputs[file].inputs).at(-1))
    .filter((source) => source?.startsWith('src/app/'));
}
