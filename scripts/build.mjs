// npm run build [-- web | phone | kiosk] [--deploy] [--output-path=FOLDER]: the app as a host serves it. With --deploy it belongs to
// the company's own platform and hosts, else to the local platform.
import { spawnSync } from 'node:child_process';
import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { additionalFiles, firstFiles, readRecord } from './chunks.mjs';
import { checkAddresses, checkSettings, fitDocument, printNextSteps } from './deployment.mjs';
import { NG, checkNode, checkTarget, install, stop } from './prepare.mjs';

/** The documents of the web site: each has the shape of its first page, and asks for the code of that page at once. */
const DOCUMENTS = {
  'index.html': {
    shape: 'finder',
    sources: ['src/app/location/custom-location.module.ts', 'src/app/location/custom-location-finder.component.ts'],
  },
  'menu.html': {
    shape: 'menu',
    sources: [
      'src/app/location/custom-location.module.ts',
      'src/app/location/menu/custom-menu-card-grid-layout.component.ts',
    ],
  },
  'page.html': { shape: '', sources: [] },
};

/** Builds one target into a folder. Ends the run when that fails. */
export async function build(target, folder, isDeployment = false) {
  const configuration = `production,${target}${isDeployment ? `,deploy-${target}` : ''}`;
  const args = [NG, 'build', `--configuration=${configuration}`, `--output-path=${folder}`, '--stats-json'];
  // Angular makes hundreds of small files, and joins them only when told to: from version 22 on it does so by itself.
  const env = { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' };
  const { status } = spawnSync(process.execPath, args, { stdio: ['ignore', 'inherit', 'inherit'], env });
  if (status !== 0) stop('The app could not be built: see above.');
  const app = join(folder, 'browser');
  await fitDocument(join(app, 'index.html'), isDeployment);
  await rewriteScripts(app);
  const record = readRecord(join(folder, 'stats.json'));
  const first = await firstDocument(app, configuration, firstFiles(record));
  if (target === 'web') {
    writeDocuments(app, first, record);
  } else {
    // The phone app and the kiosk choose their first page themselves.
    const document = target === 'kiosk' ? replace(first, '<html', '<html class="kiosk"') : first;
    writeFileSync(join(app, 'index.html'), document);
  }
  // A phone has its files on board.
  if (target !== 'phone') await pack(app);
}

/**
 * Shortens names: those that clash in a joined file are numbered (`n$10`), and Angular leaves them so long, a fiftieth of the
 * start. And replaces `import()` by our own loader, because browsers don't recover from a lost file: see src/core/util/load-file.ts.
 */
async function rewriteScripts(app) {
  const { transform } = await import('esbuild');
  const options = { minify: true, format: 'esm', target: 'es2022', charset: 'utf8' };
  const rewrite = async (file) => {
    const { code } = await transform(readFileSync(file, 'utf8'), options);
    writeFileSync(file, code.replaceAll('import("./', 'loadFile("./'));
  };
  const scripts = readdirSync(app).filter((file) => file.endsWith('.js'));
  await Promise.all(scripts.map((file) => rewrite(join(app, file))));
}

/** Builds the small file that runs ahead of the app and fetches it. It stands apart, so that it waits for nothing. */
async function buildFetcher(app, configuration, files) {
  const { build: bundle } = await import('esbuild');
  const { metafile } = await bundle({
    entryPoints: ['src/fetch-app.ts'],
    outdir: app,
    entryNames: '[name]-[hash]',
    bundle: true,
    minify: true,
    format: 'esm',
    target: 'es2022',
    metafile: true,
    define: { APP_FILES: JSON.stringify(files.map((file) => `./${file}`)) },
    plugins: [{ name: 'file-replacements', setup: (bundler) => replaceFiles(bundler, configuration) }],
  });
  return basename(Object.keys(metafile.outputs)[0]);
}

/** Runs in the document after the fetcher, and loads it if the document has not. */
function startAgain(file) {
  if (!globalThis.loadFile) import(`${file}?${Date.now()}`).catch(() => setTimeout(startAgain, 2000, file));
}

/** Both bundles have the same settings: angular.json names the files, and the last configuration that names any holds. */
function replaceFiles(bundler, configuration) {
  const { configurations } = JSON.parse(readFileSync('angular.json', 'utf8')).projects.app.architect.build;
  const lists = configuration.split(',').map((name) => configurations[name].fileReplacements);
  const files = new Map(lists.findLast(Boolean)?.map((pair) => [resolve(pair.replace), resolve(pair.with)]));
  bundler.onLoad({ filter: /\.ts$/ }, ({ path }) => ({
    contents: readFileSync(files.get(path) ?? path, 'utf8'),
    loader: 'ts',
  }));
}

/** Shows its outline before the style sheet is there, which only the app waits for (see src/fetch-app.ts); and the logo with it. */
async function firstDocument(app, configuration, start) {
  const html = withTokens(readFileSync(join(app, 'index.html'), 'utf8'));
  const [styles, styleFile] =
    /<link rel="stylesheet" href="([^"]+)"[^>]*>/.exec(html) ??
    stop('The built index.html names no style sheet where it is looked for.');
  const fetcher = await buildFetcher(app, configuration, [styleFile, ...start]);
  const [shownLogo, logoFile] =
    /src="([^"]+\.svg)"/.exec(html) ?? stop('The built index.html shows no logo where it is looked for.');
  const helper = fetcher.replace('app', 'again');
  writeFileSync(join(app, helper), `(${startAgain})('./${fetcher}')`);
  const script = (file) => `<script src="${file}" type="module"></script>`;
  const scripts = `${script(fetcher)}${script(helper)}${start.map(preload).join('')}`;
  // The app draws its own logo over this one, and must not wait for it.
  const rest = `${replace(styles, 'rel="stylesheet"', 'rel="preload" as="style"')}<link rel="preload" as="image" href="${logoFile}">`;
  const logo = encodeURIComponent(readFileSync(join(app, logoFile), 'utf8'));
  const withoutApp = replace(html, /(<link rel="modulepreload"[^>]*>|<script[^>]*><\/script>)+/, '');
  const withStart = replace(withoutApp, styles, `${scripts}${rest}`);
  return replace(withStart, shownLogo, `src="data:image/svg+xml,${logo}"`);
}

function writeDocuments(app, first, record) {
  for (const [name, { shape, sources }] of Object.entries(DOCUMENTS)) {
    const code = additionalFiles(record, sources).map(preload).join('');
    const document = replace(replace(first, '</head>', `${code}</head>`), '<body', `<body class="${shape}"`);
    writeFileSync(join(app, name), document);
  }
}

/** Writes the values of the tokens into the outline, which shows before the style sheet is there. */
function withTokens(html) {
  const tokens = readFileSync('src/theme/tokens.css', 'utf8');
  const value = (name) => new RegExp(`^  ${name}: (.+?);`, 'm').exec(tokens)?.[1] ?? stop(`There is no token ${name}.`);
  const isOwn = (name) => html.includes(`${name}: `);
  const insert = (text) => text.replace(/var\((--[\w-]+)\)/g, (use, name) => (isOwn(name) ? use : insert(value(name))));
  return html.replace(/<style>.*?<\/style>/s, insert);
}

/** Puts a text in the place of a part that has to be there. */
function replace(html, part, text) {
  let isThere = false;
  const changed = html.replace(part, () => {
    isThere = true;
    return text;
  });
  return isThere ? changed : stop(`The built index.html has no ${part} where it is looked for.`);
}

/** Code is by far the largest part of a page: the data of the page may pass it. */
const preload = (file) => `<link rel="modulepreload" fetchpriority="low" href="${file}">`;

/** Leaves each text packed beside itself: a server that packs as it sends has no time to do it so tightly. */
async function pack(app) {
  const texts = readdirSync(app, { recursive: true }).filter((file) => /\.(js|css|svg|json)$/.test(file));
  const packed = texts.map((file) => promisify(brotliCompress)(readFileSync(join(app, file))));
  (await Promise.all(packed)).forEach((bytes, index) => writeFileSync(join(app, `${texts[index]}.br`), bytes));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [target = 'web'] = process.argv.slice(2).filter((word) => !word.startsWith('--'));
  const isDeployment = process.argv.includes('--deploy');
  checkTarget(target);
  checkNode();
  install();
  const path = process.argv.find((word) => word.startsWith('--output-path='))?.slice('--output-path='.length);
  const folder = path ?? (isDeployment ? `dist/deploy/${target}` : `dist/${target}`);
  if (isDeployment) await checkSettings(target);
  await build(target, folder, isDeployment);
  if (isDeployment) checkAddresses(join(folder, 'browser'));
  printNextSteps(target, join(folder, 'browser'), isDeployment);
}
