import { HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, from, throwError, timeout } from 'rxjs';

export const SECOND = 1000;

/** How a request fails that got no answer, on all targets. */
export function noAnswer(init: { url?: string; statusText?: string } = {}): HttpErrorResponse {
  return new HttpErrorResponse({ ...init, status: 0 });
}

/** The answer, or a failure when it takes longer. */
export function within<T>(milliseconds: number, answer: Promise<T>, silence: unknown = noAnswer()): Promise<T> {
  return firstValueFrom(from(answer).pipe(timeout({ first: milliseconds, with: () => throwError(() => silence) })));
}
