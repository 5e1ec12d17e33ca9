import { HttpClient, HttpContext, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiHelper, JOINABLE_MS } from './api-helper.service';
import { ResponseCache } from './response-cache.service';

/** Names and values of headers or of query parameters, in the order in which they are sent. */
export type Pairs = [name: string, value: string][];

export type PlatformMethod = 'get' | 'post' | 'put' | 'delete';

/** The names of the functions in `Transformer` that build models. */
export type ModelBuilder =
  | 'basket'
  | 'cmsData'
  | 'favorite'
  | 'locationExtra'
  | 'menu'
  | 'order'
  | 'recent'
  | 'restaurant'
  | 'restaurantByRef'
  | 'restaurants';

/** The names under which answers and models are found again. */
export type CacheKey =
  | 'basket'
  | 'billing-accounts'
  | 'fav-locs'
  | 'favorite'
  | 'gorvel-user'
  | 'punchh-balances'
  | 'punchh-offers'
  | 'qualifyingrewards'
  | 'recent'
  | 'saved-delivery-addresses'
  | 'savedproducts'
  | `billing-schemes-${string}`
  | `order-${string}`
  | `${string}-deliverystatus`
  | `${string}-info`
  | `${string}_menu`;

/** What the cache layer is to do with a request and its answer. */
export interface CacheMarks {
  /** How long the answer may serve later requests. */
  seconds?: number | string;
  /** Builds the model from the answer. */
  builder?: ModelBuilder;
  key?: CacheKey;
  /** Reaches the server for certain; the answer replaces those stored under the key. */
  refresh?: boolean;
  /** The stored answers that are out of date now. */
  clear?: 'all' | CacheKey[];
  /** Brings the answer into shape before the model is built. */
  reshaper?: 'addToBasket' | 'transferBasket';
}

export interface PlatformRequest {
  cache?: CacheMarks;
  headers?: Pairs;
  query?: Pairs;
  body?: unknown;
  /** Lets a change join an identical one in flight, as reads always do. */
  share?: boolean;
  /** For the interceptors; the direct roads alone take it along. */
  context?: HttpContext;
}

/** One pair when there is a value, else none. */
export function given(name: string, value: string | false | null | undefined): Pairs {
  return value ? [[name, value]] : [];
}

/** A path whose inserted values stay one segment each, whatever signs they hold. */
export function path(parts: TemplateStringsArray, ...values: unknown[]): string {
  return String.raw({ raw: parts }, ...values.map((value) => encodeURIComponent(String(value))));
}

/**
 * The roads from the API clients to the platform. `body` and `model` go through the request helper, which shares identical
 * reads in flight and logs failures; the direct ones always send a request of their own. A body is the answer as sent, a
 * model is what the cache layer built from it. Failures arrive unchanged.
 */
@Injectable({ providedIn: 'root' })
export class PlatformClient {
  private readonly api = inject(ApiHelper);
  private readonly http = inject(HttpClient);
  private readonly models = inject(ResponseCache);
  /** When something under each cache key was last changed. */
  private readonly changes = new Map<CacheKey, number>();

  body<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    return firstValueFrom(this.api.gorvelRequest({ method, url, ...this.options(method, request) })) as Promise<T>;
  }

  model<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    const options = { method, url, observe: 'response' as const, ...this.options(method, request) };
    return firstValueFrom(this.api.gorvelRequest(options)) as Promise<T>;
  }

  /** Body and model together, for a caller that must tell an empty answer from a missing model. */
  async answer<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}) {
    const options = {
      method,
      url,
      observe: 'response' as const,
      disableResponseMapping: true,
      ...this.options(method, request),
    };
    const response = (await firstValueFrom(this.api.gorvelRequest(options))) as HttpResponse<unknown>;
    return { body: response.body, model: this.modelOf<T>(response) };
  }

  directBody<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    return firstValueFrom(this.http.request<T>(method, url, this.options(method, request)));
  }

  async directModel<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    const options = { observe: 'response' as const, ...this.options(method, request) };
    return this.modelOf<T>(await firstValueFrom(this.http.request(method, url, options)));
  }

  private modelOf<T>(response: HttpResponse<unknown>): T {
    return this.models.get(response.headers.get('ui-cache-key') ?? '') as T;
  }

  private options(
    method: PlatformMethod,
    { cache = {}, headers = [], query = [], body, share, context }: PlatformRequest,
  ) {
    return {
      headers: this.api.createHeaders([...marks(cache), ...this.apart(method, cache), ...headers]),
      params: this.api.createParams(query),
      body,
      share,
      context,
    };
  }

  /**
   * Keeps a read from joining an earlier one when that may be out of date: right after a change under its key, or what was
   * deleted shows again, and when the read itself wants stored answers forgotten.
   */
  private apart(method: PlatformMethod, { key, refresh, clear }: CacheMarks): Pairs {
    if (method === 'get') {
      const justChanged = !!key && Date.now() - (this.changes.get(key) ?? 0) < JOINABLE_MS;
      return (justChanged || clear) && !refresh ? [['ui-update-cache', '0']] : [];
    }
    const changed = Array.isArray(clear) ? [...clear] : [];
    if (refresh && key) changed.push(key);
    for (const name of changed) this.changes.set(name, Date.now());
    return [];
  }
}

function marks({ seconds, builder, key, refresh, clear, reshaper }: CacheMarks): Pairs {
  const all: [string, string | undefined][] = [
    ['ui-response-transformer', reshaper],
    ['ui-cache-ttl', seconds?.toString()],
    ['ui-transformer', builder],
    ['ui-cache-key', key],
    ['ui-update-cache', refresh ? '1' : undefined],
    ['ui-cache-clear', clear === 'all' ? '1' : clear?.join(',')],
  ];
  return all.filter((pair): pair is [string, string] => pair[1] !== undefined);
}
