import { pause } from './pause';

/** The failure of `loadFile()`. Its message is for the guest. */
export interface MissingFile extends Error {
  name: 'MissingFile';
  file: string;
  /** The worst HTTP status of the requests that followed, or 0 if one of them got no response. */
  status: number;
}

/** Milliseconds after each failed attempt. */
const PAUSES = [0, 1000, 0];

/** Firefox's message names the failed file, which may be a file that the requested one imports. */
const FIREFOX_FAILURE = /error loading .*: ([^?]+)/;

/** Prefix of the session storage keys for files for which the page has reloaded. */
const RELOADED = 'reloaded_for_';

/** New URLs for files that Firefox no longer requests at their own URL. */
const otherAddresses = new Map<string, string>();

/**
 * The loaded files by URL. Another `import()` would return them only after the next frame, so a request or a page that
 * needs loaded code would first wait until the current page is rendered.
 */
const loadedFiles = new Map<string, unknown>();

const statusesUnderWay = new Map<string, Promise<number>>();

/**
 * Loads a script or a style sheet of the app. The build replaces each `import()` by this function (see scripts/build.mjs),
 * because the browsers differ after a failure:
 *
 * - Chromium requests the file again.
 * - WebKit keeps the failure of a file that the document preloads, even through a reload, until a plain request gets
 *   the file: https://github.com/WebKit/WebKit/pull/71726
 * - Older Firefox versions keep the failure of a module until a reload, also for all modules that import it:
 *   https://github.com/whatwg/html/issues/6768
 */
export async function loadFile(file: string, get = request): Promise<unknown> {
  const address = new URL(file, document.baseURI).href;
  if (loadedFiles.has(address)) return loadedFiles.get(address);
  let status = 0;
  let cause: unknown;
  for (const milliseconds of PAUSES) {
    try {
      const loaded = await get(otherAddresses.get(address) ?? address);
      loadedFiles.set(address, loaded);
      forgetReload(file);
      return loaded;
    } catch (failure) {
      cause = failure;
      const failed = FIREFOX_FAILURE.exec(String(failure))?.[1];
      const preloaded = [...document.querySelectorAll<HTMLLinkElement>('[rel=modulepreload], [as=style]')].map(
        ({ href }) => href,
      );
      status = await statusOf([failed ?? address, ...preloaded]);
      if (status === 404) break;
      if (failed) {
        // Don't use a new URL for a file that other files import, because they would still get the failure.
        if (failed !== address || preloaded.includes(address)) break;
        otherAddresses.set(address, `${address}?${Date.now()}`);
      }
    }
    await pause(milliseconds);
  }
  console.error(cause);
  throw Object.assign(new Error('Please try again in a moment.'), { name: 'MissingFile', file, status });
}

/**
 * Requests files without running them. Returns the worst status, or 0 if one of them gets no response. A missing document
 * counts as a server error, because a reload would open the host's error page.
 */
export async function statusOf(files: string[]): Promise<number> {
  // The files may come from the cache of the browser, so this request shows whether there is a connection.
  const host = await ask('.', { cache: 'no-store', signal: AbortSignal.timeout(5000) });
  if (host === 404) return 503;
  const statuses = host ? await Promise.all(files.map((file) => askOnce(file))) : [];
  return statuses.includes(0) ? 0 : Math.max(host, ...statuses);
}

/** Whether the host has responded without a server error. Otherwise a reload can't help. */
export function isAnswered(status: number): boolean {
  return status > 0 && status < 500;
}

/** Returns whether the page may reload for a file: once until the file has loaded, never without session storage. */
export function claimReload(file: string): boolean {
  try {
    if (sessionStorage.getItem(RELOADED + file)) return false;
    sessionStorage.setItem(RELOADED + file, 'yes');
    return true;
  } catch {
    return false;
  }
}

function forgetReload(file: string): void {
  try {
    sessionStorage.removeItem(RELOADED + file);
  } catch {
    // Without storage there was no reload.
  }
}

/** Shares a request under way. After a new release, many files fail at once, and each needs the status of the same files. */
function askOnce(file: string): Promise<number> {
  const status = statusesUnderWay.get(file) ?? ask(file).finally(() => statusesUnderWay.delete(file));
  statusesUnderWay.set(file, status);
  return status;
}

async function ask(address: string, options?: RequestInit): Promise<number> {
  try {
    const response = await fetch(address, options);
    // Only a complete response is stored in the cache.
    await response.arrayBuffer();
    return response.status;
  } catch {
    return 0;
  }
}

function request(address: string): Promise<unknown> {
  return address.endsWith('.css') ? applyStyles(address) : import(/* @vite-ignore */ address);
}

function applyStyles(href: string): Promise<unknown> {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
  document.head.append(link);
  return new Promise((resolve, reject) => {
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      reject(new Error(href));
    };
  });
}
