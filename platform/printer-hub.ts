/*
 * Runs a small SignalR hub that accepts print jobs and keeps them in the shared state. A client
 * negotiates an id, holds a poll open with GET and sends messages with POST. Replies are not
 * returned by the POST: they are queued on the connection and wake the open poll, or wait for the
 * next one. DELETE ends the connection.
 */
import { randomUUID } from 'node:crypto';

import fastify from 'fastify';

import type { Platform } from './ground/state';
import { setUpRequests } from './http/ground-rules';

/** Kiosks always use port 7000. Browser tests map it to another port. */
const PORT = Number(process.env['PRINTER_PORT'] ?? 7000);
/**
 * SignalR ends each JSON message with this character, so one body can hold several messages.
 */
const END = '\x1e';
/**
 * After this many milliseconds without a message, the poll ends with an empty body and the client
 * can ask again.
 */
const POLL_LASTS = 25_000;

interface Invocation {
  type: number;
  invocationId?: string;
  target?: string;
  arguments?: [printer: string, text: string];
}

/** A kiosk's queued messages, and how to end its open poll. */
interface Connection {
  /**
   * Finished texts, each with its end character, ready to be joined into one body.
   */
  waiting: string[];
  /**
   * Missing until the first poll, which is how that poll is recognized. Between polls it is a
   * function without effect.
   */
  deliver?: () => void;
}

/** Starts the kiosk's printer service: a SignalR hub with JSON messages over long polling. */
export async function startPrinterHub(platform: Platform) {
  const app = fastify({ forceCloseConnections: true });
  const connections = new Map<string, Connection>();
  setUpRequests(app, (body) => body);

  app.post('/KioskHardwareHub/negotiate', async () => {
    const connectionId = randomUUID();
    connections.set(connectionId, { waiting: [] });
    const availableTransports = [{ transport: 'LongPolling', transferFormats: ['Text'] }];
    // Id and token are the same, so either one finds the connection in the map.
    return { connectionId, connectionToken: connectionId, negotiateVersion: 1, availableTransports };
  });

  app.get<{ Querystring: { id?: string } }>('/KioskHardwareHub', async ({ query }, reply) => {
    const connection = connections.get(query.id ?? '');
    if (!connection) return reply.code(404).send();
    // The first poll only opens the connection.
    if (connection.deliver && !connection.waiting.length) {
      // Ends with the timer or with `deliver`, whichever comes first. `deliver` also clears the
      // timer, so none is left running.
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, POLL_LASTS);
        connection.deliver = () => {
          clearTimeout(timer);
          resolve();
        };
      });
    }
    // Marks the connection as opened and drops the finished poll. Messages that arrive before the
    // next poll stay in `waiting`, and that poll then returns at once.
    connection.deliver = () => undefined;
    // `splice(0)` empties the queue while reading it, so each message is sent once.
    return reply.type('text/plain').send(connection.waiting.splice(0).join(''));
  });

  app.post<{ Querystring: { id?: string }; Body: string }>('/KioskHardwareHub', async ({ query, body }, reply) => {
    const connection = connections.get(query.id ?? '');
    if (!connection) return reply.code(404).send();
    // The end character after the last message leaves an empty part, which is filtered out.
    const messages = String(body).split(END).filter(Boolean);
    const answers = messages.map((text) => answerTo(JSON.parse(text), platform)).filter((answer) => answer !== null);
    connection.waiting.push(...answers.map((answer) => JSON.stringify(answer) + END));
    // Must follow the push, because the poll that wakes up sends whatever is queued.
    if (answers.length) connection.deliver?.();
    return '';
  });

  app.delete<{ Querystring: { id?: string } }>('/KioskHardwareHub', async ({ query }, reply) => {
    // Ends the open poll first; otherwise it would hang until its timer runs out.
    connections.get(query.id ?? '')?.deliver?.();
    connections.delete(query.id ?? '');
    return reply.code(202).send();
  });

  return app.listen({ port: PORT, host: 'localhost' });
}

function answerTo(message: Invocation | { protocol: string }, { state }: Platform) {
  // A message with a protocol is the handshake, and an empty object accepts it.
  if ('protocol' in message) return {};
  const { type, target, invocationId, arguments: [printer, text] = ['', ''] } = message;
  // In SignalR, type 1 is a call and type 3 its completion. Other messages, such as pings, get no
  // answer.
  if (type !== 1) return null;
  if (target !== 'PrintHtml' && target !== 'Print') return { type: 3, invocationId, error: 'There is no such method.' };
  // Keeps the last ten prints and replaces the array instead of changing it.
  state.prints = [...state.prints, { printer, text }].slice(-10);
  // A call without an id expects no completion.
  return invocationId ? { type: 3, invocationId, result: 'printed' } : null;
}
