import { HttpHeaders } from '@angular/common/http';
import { orderingFailure } from '../util/ordering-failure';
import { TRACE } from './trace-ids.service';

/** What the log keeps of a failed request. */
interface FailureRecord {
  error: { message: unknown; statusCode: number; code: number; [field: string]: unknown };
  headers: Record<string, string>;
  metadata: { traceId: string; incidentId: string };
}

/** Where the platform's services put the text of a failure, the best place first. */
const MESSAGES = [
  'error.message',
  'error.errors.base.0',
  'error.errors.email.0',
  'error.errorMessage',
  'message',
  'error.errors.0.message',
  'error.error.0.message',
  'error.errors.0.detail',
  'error',
];

export function failureRecord(failure: unknown): FailureRecord {
  const at = (path: string) => valueAt(failure, path);
  const message = MESSAGES.map(at).find(Boolean) ?? 'Something went wrong';
  const body = at('error');
  return {
    error: {
      message: typeof message === 'string' ? withoutAddresses(message) : message,
      statusCode: Number(at('error.statusCode') || at('status') || 400),
      code: orderingFailure(failure).num ?? 0,
      ...(typeof body === 'object' ? body : {}),
    },
    headers: plainHeaders(at('headers')),
    metadata: {
      traceId: sessionStorage.getItem(TRACE) ?? 'not available',
      incidentId: String(at('incidentId') ?? 'not available'),
    },
  };
}

/**
 * Cuts each address in a text down to its path: queries hold e-mail addresses and tokens, and the part after "/users/"
 * is a token too. The text of an HTTP failure names the whole address.
 */
export function withoutAddresses(text: string): string {
  return text.replace(/https?:\/\/[^\s/?#]+([^\s?#]*)\S*/g, (_, path: string) =>
    path.replace(/(\/users\/)[^/:]+/, '$1***'),
  );
}

function valueAt(source: unknown, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | null)?.[key], source);
}

/** The native transport reports headers as a plain record. */
function plainHeaders(headers: unknown): Record<string, string> {
  const entries =
    headers instanceof HttpHeaders
      ? headers.keys().map((name): [string, string] => [name, headers.getAll(name)?.join(', ') ?? ''])
      : Object.entries((headers ?? {}) as Record<string, string>);
  return Object.fromEntries(entries.filter(([name]) => name.toLowerCase() !== 'set-cookie'));
}
