/*
 * Simulates how browsers fail to import a file, and checks how often `loadFile` tries, at which
 * address, and with which status it gives up. The import and `fetch` are replaced, and fake timers
 * skip the pauses. The loaded files and new addresses are kept in the module between tests, so
 * each case needs a file name of its own. Only `k.js` is loaded twice on purpose.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { loadFile, claimReload } from './load-file';

const HOST = new URL(document.baseURI).origin;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  // Every failed attempt also asks for the status of this preloaded file.
  document.head.innerHTML = '<link rel="modulepreload" href="/main.js">';
});

interface Browser {
  /**
   * Each attempt takes one message. When none is left, the import succeeds.
   */
  failures: string[];
  /** The HTTP status of files, and of the document. */
  status?: number;
  /**
   * The status of the document alone, which is requested as `.` before the files.
   */
  page?: number;
}

/** Loads a file in a browser whose import fails with these messages, one after the other. */
async function load(name: string, { failures, status = 200, page = 200 }: Browser) {
  const requested = vi.spyOn(window, 'fetch').mockImplementation(async (file) => {
    // Status 0 stands for no connection, so the request for the document fails too.
    if (!status) throw new TypeError('Failed to fetch');
    return new Response('', { status: file === '.' ? page : status });
  });
  const get = vi.fn(async (address: string) => {
    const failure = failures.shift();
    if (failure) throw new TypeError(failure);
    return address;
  });
  // A failure becomes its status, so `result` is an address after success and a number after
  // giving up. The handler is attached before the timers run, so no rejection is left unhandled.
  const result = loadFile(`./${name}`, get).catch((failure) => failure.status);
  await vi.runAllTimersAsync();
  return {
    result: await result,
    attempts: get.mock.calls.length,
    requested: requested.mock.calls.map(([file]) => file),
  };
}

describe('a file that failed', () => {
  // Names the file too, but doesn't match `FIREFOX_FAILURE`, so the import is repeated at the same
  // address.
  const chromium = `Failed to fetch dynamically imported module: ${HOST}/`;
  const webkit = 'Importing a module script failed.';
  const firefox = `error loading dynamically imported module: ${HOST}/`;

  // The last two values are the result and the number of imports. For `j.js` the missing document
  // turns 404 into 503, which doesn't end the loop, so all three attempts are made. For `e.js` the
  // document exists, so 404 ends it after one.
  test.each([
    ['is imported again', 'a.js', { failures: [`${chromium}a.js`, `${chromium}a.js`] }, /\/a\.js$/, 3],
    ['is imported at another address in Firefox', 'b.js', { failures: [`${firefox}b.js`] }, /\/b\.js\?\d+$/, 2],
    ['is given up if Firefox has lost a file that it imports', 'c.js', { failures: [`${firefox}d.js`] }, 200, 1],
    [
      'is given up if Firefox has lost it and other files import it',
      'main.js',
      { failures: [`${firefox}main.js`] },
      200,
      1,
    ],
    ['is given up if the host no longer has it', 'e.js', { failures: [webkit], status: 404 }, 404, 1],
    [
      'is given up after three attempts if the host has no document for a reload',
      'j.js',
      { failures: [webkit, webkit, webkit], status: 404, page: 404 },
      503,
      3,
    ],
    [
      'is given up after three attempts without a connection',
      'f.js',
      { failures: [webkit, webkit, webkit], status: 0 },
      0,
      3,
    ],
  ])('%s', async (_, name, browser, result, attempts) => {
    const loaded = await load(name, browser);
    expect(loaded).toMatchObject({
      result: typeof result === 'number' ? result : expect.stringMatching(result),
      attempts,
    });
  });

  test('is requested without an import, like all that the document preloads, because WebKit then forgets its failures', async () => {
    const { requested } = await load('g.js', { failures: [webkit] });
    expect(requested).toEqual(expect.arrayContaining([`${HOST}/g.js`, `${HOST}/main.js`]));
  });

  test('shares these requests with others that fail at the same time', async () => {
    // Both loads take from this one array, so each fails once and then succeeds.
    const failures = [webkit, webkit];
    const [{ requested }] = await Promise.all(['l.js', 'm.js'].map((name) => load(name, { failures })));
    expect(requested.filter((file) => file === `${HOST}/main.js`)).toHaveLength(1);
  });
});

test('a loaded file is not imported again', async () => {
  // The second load makes no attempt, because the result comes from `loadedFiles`.
  const loads = [await load('k.js', { failures: [] }), await load('k.js', { failures: [] })];
  expect(loads.map(({ result, attempts }) => [result, attempts])).toEqual([
    [`${HOST}/k.js`, 1],
    [`${HOST}/k.js`, 0],
  ]);
});

test('the page reloads once for a file, until that file has loaded', async () => {
  expect([claimReload('./h.js'), claimReload('./h.js')]).toEqual([true, false]);
  // A successful load removes the mark in the session storage, so the next claim succeeds.
  await load('h.js', { failures: [] });
  expect(claimReload('./h.js')).toBe(true);
  vi.stubGlobal('sessionStorage', null);
  // Uses a new name, because `h.js` is claimed again by now and would give false even with
  // storage.
  expect(claimReload('./i.js')).toBe(false);
});
