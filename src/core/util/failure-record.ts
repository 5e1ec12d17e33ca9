import { HttpHeaders } from '@angular/common/http';
import { numberOf, textsOf } from './failure-texts';
import { withoutAddresses, withoutSecrets } from './secrets';
import { TRACE } from './trace-ids';

/** The data about a failure that is logged. */
export interface FailureRecord {
  error: { message: unknown; statusCode: number; code: number; [field: string]: unknown };
  /** Only names, because a value could give access to the account. */
  headers: string[];
  metadata: { traceId: string; incidentId: string };
  /** Where the error occurred, if it wasn't a request. */
  stack?: string;
}

/** Whether the value is an error, a failed request or the platform's record of a refusal. */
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
      message: withoutSecrets(textsOf(failure).find(Boolean) ?? at('message') ?? 'Something went wrong'),
      statusCode: Number(at('error.statusCode') || at('status') || 400),
      code: numberOf(failure) ?? 0,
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

function valueAt(source: unknown, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | null)?.[key], source);
}

/** Accepts the headers of Angular's client, or a plain record. */
function headerNames(headers: unknown): string[] {
  return headers instanceof HttpHeaders ? headers.keys() : Object.keys(headers ?? {});
}
