import { defineConfig } from '@playwright/test';
import { platformPort, printerPort, type Project } from '../platform';

/** The ports at which the two browsers take commands. */
export const FIREFOX_PORT = platformPort('kiosk');
export const WEBKIT_PORT = printerPort('kiosk');

/** scripts/browsers.mjs puts the apps into this folder. The browsers keep their profiles there, too. */
const folder = `${process.env['BROWSERS']}`;

const server = { cwd: '../..', reuseExistingServer: false };
const platform = (app: Project) => ({
  ...server,
  command: `node --import tsx platform/server.ts ${folder}/${app}`,
  env: { PORT: String(platformPort(app)), PRINTER_PORT: String(printerPort(app)) },
  port: platformPort(app),
});

export default defineConfig({
  workers: 1,
  timeout: 240_000,
  outputDir: '../../test-results',
  webServer: [
    platform('web'),
    platform('phone'),
    {
      ...server,
      command: 'firefox-esr --headless --marionette',
      // Firefox reads preferences from the second variable.
      env: { HOME: folder, MOZ_MARIONETTE_PREF_STATE_ACROSS_RESTARTS: `{"marionette.port":${FIREFOX_PORT}}` },
      port: FIREFOX_PORT,
      // Firefox prints a long stack for each script that it stops when it closes.
      stderr: 'ignore',
    },
    {
      ...server,
      command: `xvfb-run --auto-servernum WebKitWebDriver --port=${WEBKIT_PORT}`,
      env: { HOME: folder },
      port: WEBKIT_PORT,
    },
  ],
});
