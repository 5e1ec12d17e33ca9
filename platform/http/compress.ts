import { Readable } from 'node:stream';
import { createGzip, gzipSync } from 'node:zlib';

import type { FastifyInstance } from 'fastify';

/** Types worth compressing. Photos and fonts are compressed already. */
const TEXT = /text|json|javascript|svg|xml/;

/** Compresses text like a production host, so that load times can be measured here. */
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
