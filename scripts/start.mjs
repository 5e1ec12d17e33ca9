// npm start [-- web | phone | kiosk]: the local platform and the app with live reload, until Ctrl+C.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { createInterface } from 'node:readline';
import { setTimeout as sleep } from 'node:timers/promises';
import { NG, checkNode, checkTarget, install, stop } from './prepare.mjs';

const target = process.argv[2] ?? 'web';
const appPort = process.env['APP_PORT'] ?? '4200';
const platformPort = '3000';

/**
 * Tries to listen on the port. An error, such as a port in use, answers false. After success the
 * probe closes before it answers true, so that the real server finds the port free.
 */
const isFree = (port) =>
  new Promise((answer) => {
    const probe = createServer()
      .once('error', () => answer(false))
      .once('listening', () => probe.close(() => answer(true)))
      .listen(Number(port));
  });

checkNode();
checkTarget(target);
if (!(await isFree(platformPort)))
  stop(
    `Port ${platformPort} is taken, and the app expects its platform there. End the program that uses it, then start again.`,
  );
if (!(await isFree(appPort)))
  stop(`Port ${appPort} is taken. End the program that uses it, or choose another port: APP_PORT=4300 npm start`);
// Runs before the servers start, because both need packages from node_modules: tsx and Angular's
// command line.
install();

let ending = false;
const children = [
  ['--watch', '--import', 'tsx', 'platform/server.ts'],
  [NG, 'serve', '--configuration', target, '--port', appPort],
].map((args) => spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] }));

// Hides Angular's address line. The address is printed below when both servers respond.
for (const child of children)
  createInterface(child.stdout).on('line', (line) => line.includes('➜') || console.log(line));

/**
 * Only the first call counts. Stopping the children makes them exit, which calls this again: if
 * one ends with code 1, the other's exit could otherwise replace that 1 with 0.
 */
const end = (code) => {
  if (ending) return;
  ending = true;
  for (const child of children) child.kill('SIGTERM');
  process.exitCode = code;
};
for (const child of children) child.on('exit', (code) => end(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => end(0));
// npm sends signals only to its shell, so watch the parent: https://github.com/npm/cli/issues/5776
const parent = process.ppid;
// `unref` keeps this timer from holding the process open after both children have ended.
setInterval(() => {
  if (process.ppid !== parent) end(0);
}, 500).unref();

const address = `http://localhost:${appPort}`;
const isUp = async (url) => (await fetch(url).catch(() => null))?.ok;
/**
 * Tries again 250 ms after each failure. Without the check of `ending`, it would go on after a
 * child has failed.
 */
const waitFor = async (url) => {
  while (!ending && !(await isUp(url))) await sleep(250);
};
await Promise.all([waitFor(address), waitFor(`http://localhost:${platformPort}/demo/clock`)]);
if (!ending) console.log(`\nMapley's is ready: ${address}   (Ctrl+C ends it)\n`);
