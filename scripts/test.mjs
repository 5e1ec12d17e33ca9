// npm test: runs all checks that a change must pass. npm test -- STEP [ARGUMENTS FOR ITS TOOL]: runs one step.
import { spawnSync } from 'node:child_process';
import { readdirSync, statSync, utimesSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { TARGETS, checkNode, findBrowser, install, stop } from './prepare.mjs';

const dist = process.env['DIST'] ?? 'dist';
const build = (target) => [process.execPath, 'scripts/build.mjs', target, `--output-path=${dist}/${target}`];
const sizes = [process.execPath, 'scripts/lazy-sizes.mjs', `${dist}/web`];
const browsers = [process.execPath, 'scripts/browsers.mjs', dist];
// Retries, because on a busy machine the response to a tap can be so late that it looks like a move without a tap.
const late = ['playwright', 'test', '--grep=@late', '--retries=2'];

const STEPS = {
  format: { title: 'Formatting', command: ['prettier', '--check', '--log-level=warn', '.'] },
  lint: { title: 'Lint', command: ['eslint'] },
  types: { title: 'Types of platform and journeys', command: ['tsc', '-p', 'tsconfig.node.json'] },
  platform: { title: 'Tests of the platform', command: ['vitest', 'run', '--dir=platform'] },
  unit: { title: 'Unit tests', command: ['ng', 'test', '--watch=false'] },
  web: { title: 'Build for the web', command: build('web') },
  sizes: { title: 'Sizes of the start and of each page', command: sizes, builds: ['web'] },
  phone: { title: 'Build for the phone', command: build('phone') },
  kiosk: { title: 'Build for the kiosk', command: build('kiosk') },
  journeys: { title: 'Journeys', command: ['playwright', 'test'], builds: TARGETS },
  late: { title: 'Journeys with late responses', command: late, env: { LATENCY: '250' }, builds: TARGETS },
  browsers: { title: 'Orders in Firefox and WebKit', command: browsers, builds: ['web', 'phone'], isExtra: true },
};

const [word, ...rest] = process.argv.slice(2);
if (word && !Object.hasOwn(STEPS, word)) {
  const list = Object.entries(STEPS).map(([name, { title }]) => `  npm test -- ${name.padEnd(10)}${title}`);
  stop(
    `There is no step "${word}". These are the steps; "npm test" alone takes all but the last.\n\n${list.join('\n')}`,
  );
}
checkNode();
install();
if (!word || STEPS[word].command[0] === 'playwright') process.env['CHROMIUM'] = findBrowser();

const began = Date.now();
if (word) {
  const builds = word === 'journeys' && rest.length ? appsOf(rest) : (STEPS[word].builds ?? []);
  for (const target of builds) if (!isFresh(target)) run(target);
  run(word, rest);
} else {
  for (const name of Object.keys(STEPS)) if (!STEPS[name].isExtra) run(name);
}
console.log(`\nAll good, in ${Math.round((Date.now() - began) / 1000)} seconds.`);

function run(name, more = []) {
  const { title, command, env } = STEPS[name];
  const [tool, ...args] = [...command, ...more];
  console.log(`\n— ${title}`);
  const start = new Date();
  const { status } = runTool(tool, args, 'inherit', env);
  if (status !== 0) stop(`${title}: not good yet, see above.`);
  // Use the start time, because the build may miss later changes.
  if (args[0] === 'scripts/build.mjs') utimesSync(pageOf(name), start, start);
}

/** Returns the apps that the chosen journeys need. Playwright lists each journey as "[web] › web/orders.spec.ts …". */
function appsOf(choice) {
  const { stdout } = runTool('playwright', ['test', ...choice, '--list', '--reporter=list'], 'pipe');
  return TARGETS.filter((target) => stdout.includes(`[${target}]`));
}

function runTool(tool, args, output, env) {
  return spawnSync(tool, args, {
    stdio: ['ignore', output, 'inherit'],
    encoding: 'utf8',
    env: {
      ...process.env,
      ...env,
      DIST: dist,
      PATH: `${join(process.cwd(), 'node_modules/.bin')}${delimiter}${process.env['PATH']}`,
    },
    shell: process.platform === 'win32',
  });
}

/** Whether no source file has changed since the app was built. */
function isFresh(target) {
  const built = statSync(pageOf(target), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const sources = ['src', 'scripts'].flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((file) => join(folder, file)),
  );
  return ['.browserslistrc', 'angular.json', 'package-lock.json', ...sources].every(
    (file) => statSync(file).mtimeMs < built,
  );
}

function pageOf(target) {
  return `${dist}/${target}/browser/index.html`;
}
