import {
  HttpErrorResponse,
  HttpHeaders,
  HttpRequest,
  HttpResponse,
  provideHttpClient,
  withInterceptors,
} from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, Observable } from 'rxjs';
import { ResponseCache } from './response-cache.service';

/** A response body, a status for a failure, or a function that returns either. */
export type FakeAnswer = object | number | (() => unknown);

interface SentRequest {
  /** Method, path and query, such as "GET /olo/orders/7". */
  line: string;
  /** The headers, without the prefixes of those for the cache layer, such as "ttl=600 key=basket". */
  marks: string;
  body: unknown;
}

/**
 * Replaces the platform and the cache layer in tests. Each key of `answers` is the beginning of a request's line, and
 * the longest match responds. The response is also used as the model.
 */
export class FakePlatform {
  static readonly BASE = 'https://platform.test/api';
  readonly sent: SentRequest[] = [];
  readonly providers = [provideHttpClient(withInterceptors([(request) => this.answer(request)]))];

  constructor(public answers: Record<string, FakeAnswer> = {}) {}

  get lines(): string[] {
    return this.sent.map(({ line }) => line);
  }

  private answer(request: HttpRequest<unknown>): Observable<HttpResponse<unknown>> {
    const models = inject(ResponseCache);
    return defer(async () => {
      const { method, urlWithParams, url, body } = request;
      const line = `${method} ${urlWithParams.replace(FakePlatform.BASE, '')}`;
      this.sent.push({ line, marks: marksOf(request.headers), body });
      const fitting = Object.keys(this.answers).filter((start) => line.startsWith(start));
      const chosen = this.answers[fitting.sort((a, b) => b.length - a.length)[0]] ?? {};
      const answer = typeof chosen === 'function' ? await (chosen as () => unknown)() : chosen;
      if (typeof answer === 'number') throw new HttpErrorResponse({ status: answer, url, error: {} });
      const key = request.headers.get('ui-cache-key') ?? line;
      models.set(key, answer);
      return new HttpResponse({ body: answer, status: 200, headers: new HttpHeaders({ 'ui-cache-key': key }) });
    });
  }
}

function marksOf(headers: HttpHeaders): string {
  return headers
    .keys()
    .map((name) => `${name.replace(/^ui-(cache-)?/, '')}=${headers.get(name)}`)
    .join(' ');
}
