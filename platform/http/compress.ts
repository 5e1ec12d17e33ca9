import { Readable } from 'node:stream';
import { createGzip, gzipSync } from 'node:zlib';

import type { FastifyInstance } from 'fastify';

/** What is packed already, such as pictures, would only grow. */
const TEXT = /text|json|javascript|svg|xml/;

/** Sends text packed, as any host does: what a slow line costs can then be seen here, too. */
export function compress(app: FastifyInstance) {
  app.addHook('onSend', async (request, reply, payload) => {
    const type = String(reply.getHeader('content-type') ?? '');
    const isWhole = reply.statusCode !== 206 && !reply.hasHeader('content-encoding');
    if (!payload || !isWhole || !TEXT.test(type)) return payload;
    reply.header('vary', [reply.getHeader('vary'), 'Accept-Encoding'].filter(Boolean).join(', '));
    if (!request.headers['accept-encoding']?.includes('gzip')) return payload;
    reply.header('content-encoding', 'gzip').removeHeader('content-length');
    return payload instanceof Readable ? payload.pipe(createGzip()) : gzipSync(payload as string | Buffer);
  });
}
