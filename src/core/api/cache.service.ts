import { HttpHeaders, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { ResponseCache } from './response-cache.service';
import { ResponseTransformer } from './response-transformer.service';
import { Transformer, isIncomplete } from './transformer.service';

let keyCount = 0;

/** Returns a unique key, for a model that no other response shares. */
export function newKey(): string {
  return `answer-${++keyCount}`;
}

/**
 * Decides which stored responses can be reused. The "ui-" headers of each request control this. Only reads are answered
 * from the cache; changes delete or replace the responses under their key.
 */
@Injectable({ providedIn: 'root' })
export class Cache {
  protected readonly responseCache = inject(ResponseCache);
  protected readonly transformer: Transformer = inject(Transformer);
  protected readonly responseTransformer: ResponseTransformer = inject(ResponseTransformer);

  get(request: HttpRequest<unknown>): HttpResponse<unknown> | undefined {
    const { answers } = this.responseCache;
    const stored = isRead(request) ? answers.get(requestKey(request)) : undefined;
    this.drop(request.headers);
    if (!stored) return undefined;
    const reusable = isOn(request.headers, 'ui-cache-ttl') && !isOn(request.headers, 'ui-update-cache');
    if (reusable && stored.expires > Date.now()) return stored.response;
    // Responses with the same key share its model, so delete them together.
    const key = cacheKey(stored.response);
    this.forget([key]);
    this.responseCache.delete(key);
    return undefined;
  }

  /**
   * Stores the response and its model. If the session has ended since the request, stores only the model, under a new
   * key that only the caller gets, because the next member may already have a model under the usual key.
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
    this.store(request, reshaped, isIncomplete(model) ? 0 : expires);
    return response;
  }

  private store(request: HttpRequest<unknown>, response: HttpResponse<unknown>, expires: number): void {
    const { answers } = this.responseCache;
    const answer = { expires, response };
    const builder = response.headers.get('ui-transformer');
    for (const [address, { response: old }] of answers) {
      if (cacheKey(old) !== cacheKey(response)) continue;
      // This response is outdated. After a change, the new response replaces it if both have the same model builder.
      const refreshed = !isRead(request) && builder && old.headers.get('ui-transformer') === builder;
      if (refreshed) answers.set(address, answer);
      else answers.delete(address);
    }
    if (isRead(request)) answers.set(requestKey(request), answer);
  }

  /**
   * Deletes the stored responses that the request's headers name: all, or those with its own key and the listed keys.
   */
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

/** Includes the name of the model builder, because a restaurant is stored both with and without its menu. */
function requestKey({ urlWithParams, headers }: HttpRequest<unknown>): string {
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
