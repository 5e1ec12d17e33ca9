/*
 * Builds a server over a temporary folder of tiny files, each holding its own name, so a response
 * body tells which file was served. The first loop checks encoding and caching of a script, the
 * second which page answers each path.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { expect, it } from 'vitest';

import { buildServer } from './server';

it('serves a built app with cache headers, compression and a content security policy', async () => {
  const appFolder = mkdtempSync(join(tmpdir(), 'app-'));
  // Only a `.br` twin is written, so this folder has no ready-made file for the gzip case.
  for (const name of ['index.html', 'menu.html', 'page.html', 'main-ABCD2345.js', 'main-ABCD2345.js.br'])
    writeFileSync(join(appFolder, name), name);
  const server = buildServer({ appFolder });
  const get = async (url: string) => server.inject({ url, headers: { 'accept-encoding': 'gzip' } });

  for (const encoding of ['gzip', 'br']) {
    const code = await server.inject({ url: '/main-ABCD2345.js', headers: { 'accept-encoding': encoding } });
    expect(code.headers).toMatchObject({
      'content-encoding': encoding,
      'cache-control': expect.stringMatching(/immutable/),
    });
  }
  for (const [url, file] of [
    ['/', 'index.html'],
    ['/?from=mail', 'index.html'],
    ['/location/main-street/menu/burgers', 'menu.html'],
    ['/order/my-bag', 'page.html'],
  ]) {
    const { headers, statusCode } = await get(url);
    expect([url, statusCode, headers['cache-control']]).toEqual([url, 200, 'no-cache']);
    expect(headers['content-security-policy']).toMatch(/script-src 'self' 'sha256-[^']+';/);
    // Asks again without `accept-encoding`, since a compressed body could not equal the file name.
    expect((await server.inject(url)).body).toBe(file);
  }
  await server.close();
});
