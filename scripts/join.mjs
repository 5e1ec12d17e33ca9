// Joins the files of a built app. The compiler makes hundreds of small ones, and each costs a guest more than what is in it.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { MAIN, START, fetchedFor, fileOf, filesOf, firstFiles, lazySources, needsOf, scriptsOf } from './chunks.mjs';
import { groupFiles } from './groups.mjs';

/** What opening a page may fetch beyond the code of the start. */
export const PAGE_LIMIT = 250_000;

/** The code of the pages on the way to the food. */
export const ROAD = {
  finder: ['src/app/location/custom-location-finder.component.ts'],
  menu: [
    'src/app/location/custom-location.module.ts',
    'src/app/location/menu/custom-menu-card-grid-layout.component.ts',
  ],
  product: [
    'src/app/location/custom-location.module.ts',
    'src/app/location/product/custom-location-product.component.ts',
  ],
  bag: ['src/app/order/custom-order.module.ts', 'src/app/order/bag/custom-bag.component.ts'],
  checkout: ['src/app/order/checkout/custom-checkout.module.ts'],
  confirmation: ['src/app/order/confirmation/custom-confirmation-page.component.ts'],
};

/** There a file less counts so many times more than elsewhere; most of all where a visit begins. */
const WEIGHTS = { finder: 30, menu: 20 };
const WEIGHT = 10;

/** Puts new files, and their record, in the place of the old ones. */
export async function joinFiles(folder) {
  const app = join(folder, 'browser');
  const record = join(folder, 'stats.json');
  const { inputs, outputs } = JSON.parse(readFileSync(record, 'utf8'));
  const joined = await bundle(app, outputs, fetchedByFrame(inputs));
  for (const file of scriptsOf(outputs)) {
    rmSync(join(app, file));
    delete outputs[file];
  }
  for (const { code, fileName, ...links } of joined) {
    writeFileSync(join(app, fileName), code);
    outputs[fileName] = links;
  }
  writeFileSync(record, JSON.stringify({ outputs }));
}

async function bundle(app, outputs, frame) {
  const { always, groups } = plan(outputs, frame);
  const [main, start] = [MAIN, START].map((source) => fileOf(outputs, source));
  const polyfills = scriptsOf(outputs).filter((file) => file.startsWith('polyfills-'));
  const toImports = (files) => files.map((file) => `import './${file}';`).join('');
  const load = (id) => {
    const code = outputs[id] && readFileSync(join(app, id), 'utf8');
    return id === start ? toImports(polyfills) + code + toImports(always) : code;
  };
  // Fetched only now: the scripts begin before anything is installed.
  const { rolldown } = await import('rolldown');
  const build = await rolldown({
    input: { main },
    // Nothing superfluous is left, and what is there for its effect stays.
    treeshake: false,
    // A browser has no such thing, and code that looks for it needs no help.
    transform: { define: { require: 'undefined' } },
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        name: 'built-files',
        resolveId: (source) => (outputs[basename(source)] ? basename(source) : { id: source, external: true }),
        load,
      },
    ],
  });
  const { output } = await build.generate({
    minify: { mangle: true, compress: false },
    entryFileNames: '[name]-[hash].js',
    chunkFileNames: '[name]-[hash].js',
    codeSplitting: { includeDependenciesRecursively: false, groups: [{ name: (id) => groups.get(id) ?? null }] },
  });
  await build.close();
  return output.map(({ code, dynamicImports, fileName, imports, moduleIds }) => {
    const parts = moduleIds.map((id) => outputs[id]).filter(Boolean);
    return {
      code,
      fileName,
      bytes: Buffer.byteLength(code),
      entryPoints: parts.flatMap(({ entryPoint = [] }) => entryPoint),
      inputs: Object.assign({}, ...parts.map(({ inputs }) => inputs)),
      imports: [
        ...imports.map((path) => ({ path, kind: 'import-statement' })),
        ...dynamicImports.map((path) => ({ path, kind: 'dynamic-import' })),
      ],
    };
  });
}

/** The frame around all pages asks for these as soon as it stands, one by one. */
function fetchedByFrame(inputs) {
  const [, { imports }] = Object.entries(inputs).find(([source]) => source.endsWith('/components/ion-app.js'));
  return imports.filter(({ kind }) => kind === 'dynamic-import').map(({ path }) => path);
}

/** What becomes part of the app's own file though it is no part of the start, and the name of the new file of each old one. */
function plan(outputs, frame) {
  const road = Object.entries(ROAD).map(([name, sources]) => ({
    weight: WEIGHTS[name] ?? WEIGHT,
    files: fetchedFor(outputs, sources),
  }));
  // The toolkit shows every control at once, and only to us.
  const lazy = lazySources(outputs).filter((source) => !source.startsWith('src/app/dev/'));
  const others = lazy.map((source) => ({ weight: 1, files: fetchedFor(outputs, [source]) }));

  const always = road[0].files.filter((file) => road.every(({ files }) => files.includes(file)));
  const own = filesOf(outputs, [MAIN]);
  const app = [...firstFiles(outputs), ...always].filter((file) => !own.includes(file));
  const ofFrame = fetchedFor(outputs, frame).filter((file) => !always.includes(file));
  const apart = new Set([...app, ...ofFrame]);

  const named = (name, files) => files.map((file) => [file, name]);
  const shared = groupShared(outputs, [...road, ...others], apart).map((group) => named(nameOf(outputs, group), group));
  return { always, groups: new Map([...shared.flat(), ...named('frame', ofFrame), ...named('app', app)]) };
}

/** Joins what several visits fetch. What is imported by itself stays alone: a second try asks for it by another address. */
function groupShared(outputs, visits, apart) {
  const count = new Map();
  for (const file of visits.flatMap(({ files }) => files)) count.set(file, (count.get(file) ?? 0) + 1);
  const isShared = (file) => count.get(file) > 1 && !apart.has(file) && !outputs[file].entryPoint;
  const bytesOf = (files) => files.reduce((sum, file) => sum + outputs[file].bytes, 0);
  return groupFiles(
    [...count.keys()].filter(isShared).map((name) => ({
      name,
      bytes: outputs[name].bytes,
      needs: needsOf(outputs, name).filter(isShared),
    })),
    visits.map(({ weight, files }) => ({
      weight,
      names: new Set(files.filter(isShared)),
      rest: bytesOf(files.filter((file) => !isShared(file) && !apart.has(file))),
    })),
    PAGE_LIMIT,
  );
}

/** Named after its largest source, a group keeps its name from one build to the next. */
function nameOf(outputs, group) {
  const sources = group.flatMap((file) => Object.entries(outputs[file].inputs));
  const bytesOf = ([source, { bytesInOutput }]) => bytesInOutput / (source.startsWith('src/') ? 1 : 1000);
  const [[source]] = sources.sort((one, other) => bytesOf(other) - bytesOf(one));
  return basename(source).replace(/(\.component)?\.\w+$/, '');
}
