import { HttpHeaders, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { ResponseCache } from './response-cache.service';
import { ResponseTransformer } from './response-transformer.service';
import { Transformer } from './transformer.service';

let keyCount = 0;

/** For an answer that nobody else looks for. */
export function newKey(): string {
  return `answer-${++keyCount}`;
}

/**
 * The rules by which stored answers serve later requests; the "ui-" headers of each request steer them. Only reads are
 * ever answered from here; changes clear and refresh what is stored under their key.
 */
@Injectable({ providedIn: 'root' })
export class Cache {
  protected readonly responseCache = inject(ResponseCache);
  protected readonly transformer: Transformer = inject(Transformer);
  protected readonly responseTransformer: ResponseTransformer = inject(ResponseTransformer);

  get(request: HttpRequest<unknown>): HttpResponse<unknown> | undefined {
    const { answers } = this.responseCache;
    const stored = isRead(request) ? answers.get(addressOf(request)) : undefined;
    this.drop(request.headers);
    if (!stored) return undefined;
    const reusable = isOn(request.headers, 'ui-cache-ttl') && !isOn(request.headers, 'ui-update-cache');
    if (reusable && stored.expires > Date.now()) return stored.response;
    // Answers under one key share its model, so they go together.
    const key = cacheKey(stored.response);
    this.forget([key]);
    this.responseCache.delete(key);
    return undefined;
  }

  /**
   * Resolves with the response when the model stands under its key. After a sign-out since the request was made that is a
   * key of its own: the answer is for its caller alone, and the next person may have one under the usual key.
   */
  async set(
    request: HttpRequest<unknown>,
    response: HttpResponse<unknown>,
    seconds: number,
    isSameSession: () => boolean,
  ): Promise<HttpResponse<unknown>> {
    const expires = Date.now() + seconds * 1000;
    const reshaped = this.responseTransformer.transform(response);
    const model = await this.transformer.transform(reshaped);
    if (!isSameSession()) {
      const key = newKey();
      this.responseCache.set(key, model);
      return response.clone({ headers: response.headers.set('ui-cache-key', key) });
    }
    this.responseCache.set(cacheKey(reshaped), model);
    this.store(request, reshaped, this.transformer.isIncomplete(model) ? 0 : expires);
    return response;
  }

  private store(request: HttpRequest<unknown>, response: HttpResponse<unknown>, expires: number): void {
    const { answers } = this.responseCache;
    const answer = { expires, response };
    const builder = response.headers.get('ui-transformer');
    for (const [address, { response: old }] of answers) {
      if (cacheKey(old) !== cacheKey(response)) continue;
      // The model under the key is a new one now. Only a change tells what the other address would answer.
      const refreshed = !isRead(request) && builder && old.headers.get('ui-transformer') === builder;
      if (refreshed) answers.set(address, answer);
      else answers.delete(address);
    }
    if (isRead(request)) answers.set(addressOf(request), answer);
  }

  /** Forgets what the request names: everything, or the answers under its own key and the listed ones. */
  private drop(headers: HttpHeaders): void {
    const clear = headers.get('ui-cache-clear');
    if (isOn(headers, 'ui-cache-clear')) this.responseCache.answers.clear();
    if (!isOn(headers, 'ui-update-cache') && !Number.isNaN(Number(clear))) return;
    this.forget([headers.get('ui-cache-key') ?? '', ...(clear ?? '').split(',')].map((key) => key.trim()));
  }

  private forget(keys: string[]): void {
    const { answers } = this.responseCache;
    for (const [address, { response }] of answers) {
      if (keys.includes(cacheKey(response))) answers.delete(address);
    }
  }
}

/** What is built from an answer counts, too: a restaurant is kept with its menu and without. */
function addressOf({ urlWithParams, headers }: HttpRequest<unknown>): string {
  return `${urlWithParams} ${headers.get('ui-transformer') ?? ''}`;
}

function isRead(request: HttpRequest<unknown>): boolean {
  return request.method === 'GET';
}

function isOn(headers: HttpHeaders, name: string): boolean {
  return !!Number(headers.get(name));
}

function cacheKey(response: HttpResponse<unknown>): string {
  return response.headers.get('ui-cache-key') ?? '';
}
