// npm test: everything that must hold before a change is taken in.
import { spawnSync } from 'node:child_process';
import { delimiter, join } from 'node:path';
import { checkNode, findBrowser, install, stop } from './prepare.mjs';

checkNode();
install();
process.env['CHROMIUM'] = findBrowser();

const dist = process.env['DIST'] ?? 'dist';
const build = (target) => ['ng', 'build', `--configuration=production,${target}`, `--output-path=${dist}/${target}`];
const steps = [
  ['Formatting', 'prettier', '--check', '--log-level=warn', '.'],
  ['Lint', 'eslint', '.'],
  ['Types of platform and journeys', 'tsc', '-p', 'tsconfig.node.json'],
  ['Tests of the platform', 'vitest', 'run', '--dir=platform'],
  ['Unit tests', 'ng', 'test', '--watch=false'],
  ['Build for the web', ...build('web'), '--stats-json'],
  ['Sizes of lazy pages', process.execPath, 'scripts/lazy-sizes.mjs', `${dist}/web/stats.json`],
  ['Build for the phone', ...build('phone')],
  ['Journeys', 'playwright', 'test'],
];
const began = Date.now();
for (const [title, command, ...args] of steps) {
  console.log(`\n— ${title}`);
  const { status } = spawnSync(command, args, {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: {
      ...process.env,
      DIST: dist,
      PATH: `${join(process.cwd(), 'node_modules/.bin')}${delimiter}${process.env['PATH']}`,
    },
    shell: process.platform === 'win32',
  });
  if (status !== 0) stop(`${title}: not good yet, see above.`);
}
console.log(`\nAll good, in ${Math.round((Date.now() - began) / 1000)} seconds.`);
