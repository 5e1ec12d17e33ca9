import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** Changes to the project's folder, so that the commands work from any folder. */
process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));

/** Prevents questions from Angular's command line, because a script can't answer them. */
process.env['NG_FORCE_TTY'] = 'false';

/** Angular's command line, run by Node itself. */
export const NG = 'node_modules/@angular/cli/bin/ng.js';

export function stop(sentence) {
  console.error(`\n${sentence}\n`);
  process.exit(1);
}

/** The apps that can be built. */
export const TARGETS = ['web', 'phone', 'kiosk'];

export function checkTarget(target) {
  if (!TARGETS.includes(target)) stop(`There is no target "${target}". Say one of: ${TARGETS.join(', ')}.`);
}

/** Accepts the versions in `engines` of package.json, which are those of Angular and ESLint. */
export function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  const firstMinor = { 20: 19, 22: 13 }[major];
  if (major >= 24 || minor >= firstMinor) return;
  stop(
    `Mapley's needs Node 24 or newer, 22 from 22.13 on, or 20 from 20.19 on. This is ${process.version}. ` +
      'Get a newer one from nodejs.org and try again.',
  );
}

/** Installs the packages when they differ from the lock file. */
export function install() {
  const read = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : undefined);
  const wanted = read('package-lock.json');
  const found = read('node_modules/.package-lock.json');
  const missing = Object.keys(wanted).some(
    (path) => path && !wanted[path].optional && found?.[path]?.version !== wanted[path].version,
  );
  if (!missing) return;
  console.log('Installing packages, about a minute …');
  const { status } = spawnSync('npm ci --no-audit --no-fund --loglevel=error', {
    shell: true,
    stdio: ['ignore', 'inherit', 'inherit'],
  });
  if (status) stop('The packages could not be installed: see the lines above, then try again with "npm ci".');
}

/** The path of one of these programs; `undefined` if none is installed. */
const onPath = (...names) =>
  (process.env['PATH'] ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((file) => existsSync(file));

/** Installs packages if this runs as root on Debian. Otherwise does nothing. */
function installOnDebian(packages) {
  if (!existsSync('/etc/debian_version') || process.getuid?.() !== 0) return;
  console.log(`Installing ${packages}, about a minute …`);
  spawnSync(`apt-get update -qq && apt-get install -y -qq ${packages}`, {
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });
}

/** Returns the path of a Chromium browser. If there is none, installs one, or stops if it can't. */
export function findBrowser() {
  const named = process.env['CHROMIUM'];
  if (named) return existsSync(named) ? named : stop(`CHROMIUM names "${named}", but nothing is there.`);
  const find = () => onPath('chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable');
  if (!find()) installOnDebian('chromium');
  return (
    find() ??
    stop(
      'This needs Chromium. Install it (Debian: "sudo apt-get install chromium"; macOS: "brew install --cask chromium"), ' +
        'or name a browser: CHROMIUM=/path/to/chrome npm test',
    )
  );
}

/**
 * The Debian packages for tests in other browsers, each with its program. WebKit needs a display, which `xvfb-run`
 * simulates.
 */
const OTHER_BROWSERS = {
  'firefox-esr': 'firefox-esr',
  'webkit2gtk-driver': 'WebKitWebDriver',
  xvfb: 'xvfb-run',
  xauth: 'xauth',
};

/** Makes sure that Firefox and WebKit are installed. */
export function installOtherBrowsers() {
  const missing = () =>
    Object.keys(OTHER_BROWSERS)
      .filter((name) => !onPath(OTHER_BROWSERS[name]))
      .join(' ');
  if (missing()) installOnDebian(missing());
  if (missing()) stop(`Firefox or WebKit is missing. On Debian: "sudo apt-get install ${missing()}"`);
}
