import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** Both commands work from any folder. */
process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));

/** Angular asks questions on a terminal; a script has nobody to answer them. */
process.env['NG_FORCE_TTY'] = 'false';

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
