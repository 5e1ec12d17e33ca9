import { HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, from, throwError, timeout } from 'rxjs';

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;

/** Creates the failure of a request without a response, like that of Angular's HTTP client. */
export function noAnswer(init: { url?: string; statusText?: string } = {}): HttpErrorResponse {
  return new HttpErrorResponse({ ...init, status: 0 });
}

/** Returns the result of the promise, or throws `silence` after this time. */
export function within<T>(milliseconds: number, answer: Promise<T>, silence: unknown = noAnswer()): Promise<T> {
  return firstValueFrom(from(answer).pipe(timeout({ first: milliseconds, with: () => throwError(() => silence) })));
}
