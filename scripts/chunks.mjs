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

/** What the document runs, and the app that this begins. */
export const MAIN = 'src/main.ts';
export const START = 'src/start.ts';

/** The scripts without which there is no page. */
export const firstFiles = (outputs) => {
  const polyfills = scriptsOf(outputs).filter((file) => file.startsWith('polyfills-'));
  return new Set([...polyfills, ...filesOf(outputs, [MAIN, START])]);
};

/** The file that brings a source: the one made for its import, or else the one that it has become part of. */
export function fileOf(outputs, source) {
  const isMadeFor = (file) => (outputs[file].entryPoints ?? [outputs[file].entryPoint]).includes(source);
  const file = scriptsOf(outputs).find(isMadeFor) ?? scriptsOf(outputs).find((name) => outputs[name].inputs[source]);
  if (!file) throw new Error(`The build has no file with ${source}.`);
  return file;
}

/** What has to be there before these sources can run, they themselves included. */
export const filesOf = (outputs, sources) => [
  ...reach(
    outputs,
    sources.map((source) => fileOf(outputs, source)),
  ),
];

/** What of that has to be fetched beyond the start. */
export function fetchedFor(outputs, sources) {
  const first = firstFiles(outputs);
  return filesOf(outputs, sources).filter((file) => !first.has(file));
}

/** The sources that are imported only when they are needed. */
export function lazySources(outputs) {
  const first = firstFiles(outputs);
  const lazy = scriptsOf(outputs).filter((file) => !first.has(file));
  return lazy.flatMap((file) => outputs[file].entryPoints ?? outputs[file].entryPoint ?? []);
}
