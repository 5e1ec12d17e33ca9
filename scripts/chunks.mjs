// Which files of a built app bring which sources, by the record that "ng build --stats-json" leaves.
import { readFileSync } from 'node:fs';
import { stop } from './prepare.mjs';

export const readRecord = (path) => JSON.parse(readFileSync(path, 'utf8'));

/** The scripts without which there is no page, in the order in which they have to run. */
export function firstFiles(record) {
  const polyfills = Object.keys(record.outputs).filter((file) => file.startsWith('polyfills-'));
  return [...polyfills, ...filesOf(record, ['src/main.ts'])];
}

/** What opening these sources fetches beyond the start. */
export function fetchedFor(record, sources) {
  const first = firstFiles(record);
  return filesOf(record, sources).filter((file) => !first.includes(file));
}

/** The sources that are imported only when they are needed. */
export function lazySources({ inputs, outputs }) {
  const imports = Object.values(inputs).flatMap((input) => input.imports);
  const lazy = new Set(imports.filter(({ kind }) => kind === 'dynamic-import').map(({ path }) => path));
  return Object.values(outputs).flatMap((output) => Object.keys(output.inputs).filter((source) => lazy.has(source)));
}

/** What has to be there before these sources can run, their own files included. */
function filesOf({ outputs }, sources) {
  const files = new Set(sources.map((source) => fileOf(outputs, source)));
  // A set goes on with what is added on the way.
  for (const file of files)
    for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') files.add(path);
  return [...files];
}

function fileOf(outputs, source) {
  const file = Object.keys(outputs).find((name) => outputs[name].inputs[source]);
  return file ?? stop(`The build has no file with ${source}: has it moved?`);
}
