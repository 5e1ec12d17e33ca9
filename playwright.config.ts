import { existsSync } from 'node:fs';

import { defineConfig } from '@playwright/test';

import { platformPort, printerPort, type Project } from './e2e/platform';

const dist = process.env['DIST'] ?? 'dist';

/** The folder of a built app; empty if the app isn't built, because the chosen journeys may not need it. */
const builtApp = (name: Project) => {
  const folder = `${dist}/${name}/browser`;
  return existsSync(`${folder}/index.html`) ? folder : '';
};

/** The app calls localhost:3000, and 7000 for the printer. The browser maps both to the ports of this project. */
const target = (name: Project, width: number, height: number) => ({
  project: {
    name,
    testMatch: [`**/${name}/*.spec.ts`, ...(name === 'kiosk' ? [] : ['**/both/*.spec.ts'])],
    use: {
      viewport: { width, height },
      launchOptions: {
        executablePath: process.env['CHROMIUM'],
        args: [
          `--host-resolver-rules=MAP localhost:3000 localhost:${platformPort(name)},MAP localhost:7000 localhost:${printerPort(name)}`,
        ],
      },
    },
  },
  server: {
    command: `node --import tsx platform/server.ts ${builtApp(name)}`,
    env: { PORT: String(platformPort(name)), PRINTER_PORT: String(printerPort(name)) },
    url: `http://localhost:${platformPort(name)}/demo/clock`,
    reuseExistingServer: false,
  },
});
const targets = [target('web', 1280, 800), target('phone', 390, 844), target('kiosk', 1080, 1920)];

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/set-up.ts',
  workers: 4,
  // Long, because everything takes longer on a busy machine.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  use: { baseURL: 'http://localhost:3000', contextOptions: { reducedMotion: 'reduce' } },
  projects: targets.map(({ project }) => project),
  webServer: targets.map(({ server }) => server),
});
