// Which files of a build belong to what, by its record: the one of "ng build --stats-json", or that of the joined files.
import { readFileSync } from 'node:fs';

export const readOutputs = (path) => JSON.parse(readFileSync(path, 'utf8')).outputs;

export const scriptsOf = (outputs) => Object.keys(outputs).filter((file) => file.endsWith('.js'));

/** The files that have to run before this one. */
export const needsOf = (outputs, file) =>
  outputs[file].imports
    .filter(({ path, kind }) => kind === 'import-statement' && outputs[path])
    .map(({ path }) => path);

function reach(outputs, files, seen = new Set()) {
  for (const file of files) {
    if (seen.has(file)) continue;
    seen.add(file);
    reach(outputs, needsOf(outputs, file), seen);
  }
  return seen;
}

/** The scripts that the document itself names, in their order. */
export const startFiles = (outputs) =>
  ['polyfills-', 'main-'].flatMap((name) => scriptsOf(outputs).filter((file) => file.startsWith(name)));

/** The scripts without which the app can't start. */
export const firstFiles = (outputs) => reach(outputs, startFiles(outputs));

/** What has to be fetched beyond those before these sources can run. */
export function fetchedFor(outputs, sources) {
  const first = firstFiles(outputs);
  const files = sources.map((source) => scriptsOf(outputs).find((file) => outputs[file].inputs[source]));
  if (files.includes(undefined)) throw new Error(`The build has no file with one of these: ${sources.join(', ')}.`);
  return [...reach(outputs, files)].filter((file) => !first.has(file));
}

/** The sources that are imported only when they are needed. */
export function lazySources(outputs) {
  const first = firstFiles(outputs);
  const lazy = scriptsOf(outputs).filter((file) => !first.has(file));
  return lazy.flatMap((file) => outputs[file].entryPoints ?? outputs[file].entryPoint ?? []);
}
