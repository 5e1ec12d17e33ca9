// npm run build [-- web | phone | kiosk] [-- --output-path=FOLDER]: the app as it is put on a host.
import { spawnSync } from 'node:child_process';
import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { MAIN, fetchedFor, fileOf, firstFiles, readOutputs } from './chunks.mjs';
import { ROAD, joinFiles } from './join.mjs';
import { NG, checkNode, install, stop } from './prepare.mjs';

const TARGETS = ['web', 'phone', 'kiosk'];

/** The documents of the web site: each has the shape of its first page, and asks for the code of that page at once. */
const DOCUMENTS = {
  'index.html': 'finder',
  'menu.html': 'menu',
  'page.html': '',
};
const STYLES = /<link rel="stylesheet"[^>]*>/;
const SCRIPTS = /(<link rel="modulepreload"[^>]*>|<script[^>]*><\/script>)+/;
const LOGO = 'assets/images/logo-mapleys-black.svg';

/** Builds one target into a folder. Ends the run when that fails. */
export async function build(target, folder) {
  const args = [NG, 'build', `--configuration=production,${target}`, `--output-path=${folder}`, '--stats-json'];
  const { status } = spawnSync(process.execPath, args, { stdio: ['ignore', 'inherit', 'inherit'] });
  if (status !== 0) stop('The app could not be built: see above.');
  const app = join(folder, 'browser');
  await joinFiles(folder);
  const outputs = readOutputs(join(folder, 'stats.json'));
  const main = fileOf(outputs, MAIN);
  const start = [...firstFiles(outputs)].filter((file) => file !== main);
  const scripts = `<script src="${main}" type="module"></script>${start.map(ahead).join('')}`;
  const first = firstDocument(readFileSync(join(app, 'index.html'), 'utf8'), app, scripts);
  if (target !== 'web') {
    // The phone app and the kiosk choose their first page themselves.
    writeFileSync(join(app, 'index.html'), target === 'kiosk' ? first.replace('<html', '<html class="kiosk"') : first);
    return;
  }
  for (const [name, shape] of Object.entries(DOCUMENTS)) {
    const code = fetchedFor(outputs, ROAD[shape] ?? []);
    const document = first
      .replace('</head>', `${code.map(ahead).join('')}</head>`)
      .replace('<body', `<body class="${shape}"`);
    writeFileSync(join(app, name), document);
  }
  await pack(app);
}

/** Code is by far the largest part of a page: the data of the page may pass it. */
const ahead = (file) => `<link rel="modulepreload" fetchpriority="low" href="${file}">`;

/** Leaves each text packed beside itself: a server that packs as it sends has no time to do it so tightly. */
async function pack(app) {
  const texts = readdirSync(app, { recursive: true }).filter((file) => /\.(js|css|svg|json)$/.test(file));
  const packed = texts.map((file) => promisify(brotliCompress)(readFileSync(join(app, file))));
  (await Promise.all(packed)).forEach((bytes, index) => writeFileSync(join(app, `${texts[index]}.br`), bytes));
}

/** Shows its outline before the style sheet is there, which only the app waits for (see src/start.ts); and the logo with it. */
function firstDocument(html, app, scripts) {
  const [styles] = STYLES.exec(html) ?? stop('The built index.html names no style sheet where it is looked for.');
  // The app draws its own logo over this one, and must not wait for it.
  const preload = `${styles.replace('rel="stylesheet"', 'rel="preload" as="style"')}<link rel="preload" as="image" href="${LOGO}">`;
  const logo = readFileSync(join(app, LOGO), 'utf8');
  return html
    .replace(SCRIPTS, '')
    .replace(styles, `${scripts}${preload}`)
    .replace(`src="${LOGO}"`, `src="data:image/svg+xml,${encodeURIComponent(logo)}"`);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [target = 'web'] = process.argv.slice(2).filter((word) => !word.startsWith('--'));
  if (!TARGETS.includes(target)) stop(`There is no target "${target}". Say one of: ${TARGETS.join(', ')}.`);
  checkNode();
  install();
  const path = process.argv.find((word) => word.startsWith('--output-path='))?.slice('--output-path='.length);
  await build(target, path ?? `dist/${target}`);
}
