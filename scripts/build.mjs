// npm run build [-- web | phone | kiosk] [--deploy] [--output-path=FOLDER]: builds the app as a host serves it. With
// --deploy, the app uses the settings for real guests, otherwise the local platform.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { additionalFiles, firstFiles, readRecord } from './chunks.mjs';
import { checkAddresses, checkSettings, fitDocument, printNextSteps, readHosting } from './deployment.mjs';
import { NG, checkNode, checkTarget, install, stop } from './prepare.mjs';
import { buildTargets } from './supported-browsers.mjs';

/** The HTML documents of the web site. The first two have the outline of their page, and preload its code. */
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

/** Builds one target into a folder. Exits if the build fails. */
export async function build(target, folder, isDeployment = false) {
  const configuration = `production,${target}${isDeployment ? `,deploy-${target}` : ''}`;
  const args = [NG, 'build', `--configuration=${configuration}`, `--output-path=${folder}`, '--stats-json'];
  // Angular creates hundreds of small files, and joins them only with this setting. From version 22 on, that is the
  // default.
  const env = { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' };
  const { status } = spawnSync(process.execPath, args, { stdio: ['ignore', 'inherit', 'inherit'], env });
  if (status !== 0) stop('The app could not be built: see above.');
  const app = join(folder, 'browser');
  await fitDocument(join(app, 'index.html'), isDeployment);
  const record = readRecord(join(folder, 'stats.json'));
  const start = firstFiles(record);
  if (start.length > 5)
    stop(`The start of the app has ${start.length} files: has NG_BUILD_OPTIMIZE_CHUNKS a new name?`);
  await rewriteScripts(app, start);
  const first = await createDocument(app, configuration, start);
  if (target === 'web') {
    writeDocuments(app, first, record);
  } else {
    // The phone app and the kiosk choose their first page themselves.
    writeFileSync(join(app, 'index.html'), target === 'kiosk' ? forKiosk(first) : first);
  }
  // The phone app loads its files from the phone, so they need no compression.
  if (target !== 'phone') await pack(app);
}

/**
 * Shortens names such as `n$10`, which Angular creates when it joins files. Also replaces `import()` by our own loader,
 * because browsers don't recover from a lost file: see src/core/util/load-file.ts.
 *
 * Adds a comment to all files except `first`. It makes Chrome compile a file in the background, not when its page opens. The
 * first files must start at once. See https://v8.dev/blog/explicit-compile-hints.
 */
async function rewriteScripts(app, first) {
  const { transform } = await import('esbuild');
  const options = { minify: true, format: 'esm', target: await buildTargets(), charset: 'utf8' };
  const rewrite = async (file) => {
    const { code } = await transform(readFileSync(file, 'utf8'), options);
    const hint = first.includes(basename(file)) ? '' : '//# allFunctionsCalledOnLoad\n';
    const ownCode = code.replaceAll('import("./', 'loadFile("./');
    writeFileSync(file, hint + ownCode);
    return ownCode !== code;
  };
  const scripts = readdirSync(app).filter((file) => file.endsWith('.js'));
  const changes = await Promise.all(scripts.map((file) => rewrite(join(app, file))));
  if (!changes.includes(true)) stop('The built scripts have no import("./…"), so loadFile() would load none of them.');
}

/** Builds src/fetch-app.ts, the small script that loads the app. It is a separate file, so that it can run first. */
async function buildFetcher(app, configuration, files) {
  const { build: bundle } = await import('esbuild');
  const { apiBaseUrl, apiClientId } = (await readHosting(configuration.includes('deploy'))).platform;
  const { metafile } = await bundle({
    entryPoints: ['src/fetch-app.ts'],
    outdir: app,
    entryNames: '[name]-[hash]',
    bundle: true,
    minify: true,
    format: 'esm',
    target: await buildTargets(),
    metafile: true,
    define: {
      APP_FILES: JSON.stringify(files.map((file) => `./${file}`)),
      PLATFORM: JSON.stringify({ apiBaseUrl, apiClientId }),
    },
    plugins: [{ name: 'file-replacements', setup: (bundler) => replaceFiles(bundler, configuration) }],
  });
  return basename(Object.keys(metafile.outputs)[0]);
}

/** Runs in the document. If the script that loads the app is missing, requests it again until it arrives. */
function startAgain(file) {
  if (!globalThis.loadFile) import(`${file}?${Date.now()}`).catch(() => setTimeout(startAgain, 2000, file));
}

/**
 * Applies the file replacements of angular.json, so that src/fetch-app.ts has the same settings as the app. Only the
 * last configuration with replacements counts.
 */
function replaceFiles(bundler, configuration) {
  const { configurations } = JSON.parse(readFileSync('angular.json', 'utf8')).projects.app.architect.build;
  const lists = configuration.split(',').map((name) => configurations[name].fileReplacements);
  const files = new Map(lists.findLast(Boolean)?.map((pair) => [resolve(pair.replace), resolve(pair.with)]));
  bundler.onLoad({ filter: /\.ts$/ }, ({ path }) => ({
    contents: readFileSync(files.get(path) ?? path, 'utf8'),
    loader: 'ts',
  }));
}

/**
 * Returns the HTML that shows the outline and the logo before the style sheet is loaded. Only the app waits for the
 * style sheet: see src/fetch-app.ts.
 */
async function createDocument(app, configuration, start) {
  const html = await forOldBrowsers(withTokens(withMenuLayout(readFileSync(join(app, 'index.html'), 'utf8'))));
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
  // Preload the logo's file, too, because the app shows the logo again and must not wait for it.
  const rest = `${replace(styles, 'rel="stylesheet"', 'rel="preload" as="style"')}<link rel="preload" as="image" href="${logoFile}">`;
  const logo = encodeURIComponent(readFileSync(join(app, logoFile), 'utf8'));
  const withoutApp = replace(html, /(<link rel="modulepreload"[^>]*>|<script[^>]*><\/script>)+/, '');
  const withStart = replace(withoutApp, styles, `${scripts}${rest}`);
  return replace(withStart, shownLogo, `src="data:image/svg+xml,${logo}"`);
}

/** Adds the kiosk's class, and an inline script, because no other file may arrive. */
function forKiosk(html) {
  const script = `(${reloadWhenBack})()`;
  checkPolicies(`'sha256-${createHash('sha256').update(script).digest('base64')}'`);
  return replace(replace(html, '<html', '<html class="kiosk"'), '</body>', `<script>${script}</script></body>`);
}

/**
 * Runs in a kiosk's document, because there may be no guest who taps "Try Again". If the first scripts are lost, reloads
 * the page when the host responds again, unless the app has started by then. Without a connection, a reload would open
 * the browser's own error page.
 */
function reloadWhenBack() {
  const { document, location } = globalThis;
  const check = async () => {
    const response = await fetch('.', { cache: 'no-store', signal: AbortSignal.timeout(5000) }).catch(() => null);
    if (response?.ok && !globalThis.loadFile) location.reload();
  };
  const timer = setInterval(() => {
    if (globalThis.loadFile) clearInterval(timer);
    else if (document.readyState === 'complete') void check();
  }, 10_000);
  document.querySelector('#outline > form').onsubmit = () => {
    void check();
    return false;
  };
}

/** Stops the build if a content security policy would block the inline script with this hash. */
function checkPolicies(hash) {
  const outdated = ['docs/host.nginx.conf', 'platform/http/app-files.ts'].filter(
    (file) => !readFileSync(file, 'utf8').includes(hash),
  );
  if (outdated.length)
    stop(`The script in the kiosk's document has changed. Write ${hash} into ${outdated.join(', ')}.`);
}

function writeDocuments(app, first, record) {
  for (const [name, { shape, sources }] of Object.entries(DOCUMENTS)) {
    const code = additionalFiles(record, sources).map(preload).join('');
    const document = replace(replace(first, '</head>', `${code}</head>`), '<body', `<body class="${shape}"`);
    writeFileSync(join(app, name), document);
  }
}

/** Inserts the style sheets of the menu into the rules of its outline, so that both have the same layout. */
function withMenuLayout(html) {
  const sheets = ['menu-layout.css', 'product-grid.css', 'menu-outline.component.css'];
  const styles = sheets.map((sheet) => readFileSync(`src/app/location/menu/${sheet}`, 'utf8'));
  return replace(html, '/* menu layout */', styles.join(''));
}

/** Replaces tokens in the outline's styles by their values, because the style sheet with the tokens is loaded later. */
function withTokens(html) {
  const tokens = readFileSync('src/theme/tokens.css', 'utf8');
  const value = (name) => new RegExp(`^  ${name}: (.+?);`, 'm').exec(tokens)?.[1] ?? stop(`There is no token ${name}.`);
  const isOwn = (name) => html.includes(`${name}: `);
  const insert = (text) => text.replace(/var\((--[\w-]+)\)/g, (use, name) => (isOwn(name) ? use : insert(value(name))));
  return html.replace(/<style>.*?<\/style>/s, insert);
}

/** Translates the outline's styles, which Angular leaves as they are. For example, old browsers ignore nested rules. */
async function forOldBrowsers(html) {
  const { transform } = await import('esbuild');
  const [, styles] = /<style>(.*?)<\/style>/s.exec(html);
  const { code } = await transform(styles, { loader: 'css', minify: true, target: await buildTargets() });
  return html.replace(styles, () => code);
}

/** Replaces a part of the HTML. Stops the build if the part is missing. */
function replace(html, part, text) {
  let isThere = false;
  const changed = html.replace(part, () => {
    isThere = true;
    return text;
  });
  return isThere ? changed : stop(`The built index.html has no ${part} where it is looked for.`);
}

/** Preloads code with a low priority, because the page's data is much smaller and should arrive first. */
const preload = (file) => `<link rel="modulepreload" fetchpriority="low" href="${file}">`;

/**
 * Stores a compressed copy beside each script, style sheet, SVG and JSON file, because a server that compresses each
 * response has less time to do it well.
 */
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
