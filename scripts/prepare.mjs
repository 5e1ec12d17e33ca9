import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** Both commands work from any folder. */
process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));

/** Angular asks questions on a terminal; a script has nobody to answer them. */
process.env['NG_FORCE_TTY'] = 'false';

/** Angular's command line, run by Node itself. */
export const NG = 'node_modules/@angular/cli/bin/ng.js';

export function stop(sentence) {
  console.error(`\n${sentence}\n`);
  process.exit(1);
}

export function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19))
    stop(`Mapley's needs Node 20.19 or newer, and this is ${process.version}. Get it from nodejs.org and try again.`);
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

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const onPath = () =>
  (process.env['PATH'] ?? '')
    .split(delimiter)
    .flatMap((folder) => NAMES.map((name) => join(folder, name)))
    .find((file) => existsSync(file));

/** Whatever looks at the app in a browser needs one: one that is there, or Debian's. */
export function findBrowser() {
  const named = process.env['CHROMIUM'];
  if (named) return existsSync(named) ? named : stop(`CHROMIUM names "${named}", but nothing is there.`);
  const found = onPath();
  if (found) return found;
  if (existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log('Installing Chromium, about a minute …');
    spawnSync('apt-get update -qq && apt-get install -y -qq chromium', {
      shell: true,
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  }
  return (
    onPath() ??
    stop(
      'This needs Chromium. Install it (Debian: "sudo apt-get install chromium"; macOS: "brew install --cask chromium"), ' +
        'or name a browser: CHROMIUM=/path/to/chrome npm test',
    )
  );
}
