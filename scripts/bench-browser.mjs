// Starts the built app, its platform and a browser for the measurements of pages.
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { chromium } from '@playwright/test';
import { build } from './build.mjs';
import { findBrowser } from './prepare.mjs';

const DIST = 'dist/bench';

/** Builds the app, and calls `measure` with the port of its server. `BENCH_APP` names a folder with an app already built. */
export async function withBuiltApp(measure) {
  const app = process.env['BENCH_APP'] ?? `${DIST}/browser`;
  if (!process.env['BENCH_APP']) await build('web', DIST);
  const server = spawn(process.execPath, ['--import', 'tsx', 'platform/server.ts', app], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  try {
    const [port] = await new Promise((found) =>
      createInterface(server.stdout).on('line', (line) => found(/(?<=localhost:)\d+/.exec(line))),
    );
    return await measure(Number(port));
  } finally {
    server.kill();
  }
}

/** The app calls localhost:3000, which the browser maps to `port`. */
export function launchBrowser(port) {
  const args = [`--host-resolver-rules=MAP localhost:3000 localhost:${port}`];
  return chromium.launch({ executablePath: findBrowser(), args });
}
