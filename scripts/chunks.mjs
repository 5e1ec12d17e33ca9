// Finds the files of a built app that contain a source, using the statistics of "ng build --stats-json".
import { readFileSync } from 'node:fs';
import { stop } from './prepare.mjs';

export const readRecord = (path) => JSON.parse(readFileSync(path, 'utf8'));

/** Returns the scripts that every page needs, in the order in which they run. */
export function firstFiles(record) {
  const polyfills = Object.keys(record.outputs).filter((file) => file.startsWith('polyfills-'));
  return [...polyfills, ...filesOf(record, ['src/main.ts'])];
}

/** Returns the files that these sources need in addition to `firstFiles`. */
export function additionalFiles(record, sources) {
  const first = firstFiles(record);
  return filesOf(record, sources).filter((file) => !first.includes(file));
}

/** Returns the sources that are imported dynamically. */
export function lazySources({ inputs, outputs }) {
  const imports = Object.values(inputs).flatMap((input) => input.imports);
  const lazy = new Set(imports.filter(({ kind }) => kind === 'dynamic-import').map(({ path }) => path));
  return Object.values(outputs).flatMap((output) => Object.keys(output.inputs).filter((source) => lazy.has(source)));
}

/** Returns the files that these sources need to run, including their own. */
function filesOf({ outputs }, sources) {
  const files = new Set(sources.map((source) => fileOf(outputs, source)));
  // The loop also visits files that are added meanwhile.
  for (const file of files)
    for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') files.add(path);
  return [...files];
}

function fileOf(outputs, source) {
  const file = Object.keys(outputs).find((name) => outputs[name].inputs[source]);
  return file ?? stop(`The build has no file with ${source}: has it moved?`);
}
