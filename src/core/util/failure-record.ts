import { HttpHeaders } from '@angular/common/http';
import { orderingFailure } from './ordering-failure';

/** Where the id stands by which the platform's log finds the requests of this device. */
export const TRACE = 'gv_trace_id';

/** What a log keeps of a failure. */
export interface FailureRecord {
  error: { message: unknown; statusCode: number; code: number; [field: string]: unknown };
  /** Their names alone: a value may open the account. */
  headers: string[];
  metadata: { traceId: string; incidentId: string };
  /** Where the code failed, if it wasn't a request. */
  stack?: string;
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
const SECRETS = /token|password|secret|authorization|cookie|cvv|card_?number/i;

/** True for whatever a failed step throws: an error, a failed request, or the platform's own record of a refusal. */
export function isFailure(value: unknown): boolean {
  if (value instanceof Error) return true;
  const { status, statusCode, num, message, error } = (value ?? {}) as Record<string, unknown>;
  return [status, statusCode, num].some((code) => typeof code === 'number') && !!(message || error);
}

export function failureRecord(failure: unknown): FailureRecord {
  const at = (path: string) => valueAt(failure, path);
  const body = at('error');
  return {
    error: {
      message: withoutSecrets(MESSAGES.map(at).find(Boolean) ?? 'Something went wrong'),
      statusCode: Number(at('error.statusCode') || at('status') || 400),
      code: orderingFailure(failure).num ?? 0,
      ...(typeof body === 'object' ? (withoutSecrets(body) as object) : {}),
    },
    headers: headerNames(at('headers')),
    metadata: {
      traceId: sessionStorage.getItem(TRACE) ?? 'not available',
      incidentId: String(at('incidentId') ?? 'not available'),
    },
    ...(failure instanceof Error && failure.stack && { stack: withoutAddresses(failure.stack) }),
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

/** A copy without passwords, tokens and full addresses. */
export function withoutSecrets(value: unknown): unknown {
  const clean = (name: string, part: unknown) => {
    if (SECRETS.test(name)) return '***';
    return typeof part === 'string' ? withoutAddresses(part) : part;
  };
  const text = JSON.stringify(value, clean);
  return text && JSON.parse(text);
}

function valueAt(source: unknown, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | null)?.[key], source);
}

/** The native transport reports headers as a plain record. */
function headerNames(headers: unknown): string[] {
  return headers instanceof HttpHeaders ? headers.keys() : Object.keys(headers ?? {});
}
