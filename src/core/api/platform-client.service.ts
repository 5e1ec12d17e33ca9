import { HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { finalize, firstValueFrom } from 'rxjs';
import { ApiHelper, SHARED_FOR_MS } from './api-helper.service';
import { TIME_LIMIT } from './native-http.interceptor';

/** Names and values of headers or query parameters, in the order in which they are sent. */
export type Pairs = [name: string, value: string][];

export type PlatformMethod = 'get' | 'post' | 'put' | 'delete';

/** The names of the functions that build models, in `Transformer` or the brand's subclass. */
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

/** Keys of stored responses and models. */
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

/** Instructions for the cache layer. */
export interface CacheOptions {
  /** How long the response can be reused. */
  seconds?: number | string;
  /** Builds the model from the response. */
  builder?: ModelBuilder;
  key?: CacheKey;
  /** Whether to send the request in any case. Its response replaces the stored ones with the same key. */
  refresh?: boolean;
  /** Stored responses to delete, because they are outdated. */
  clear?: 'all' | CacheKey[];
  /** Changes the response's format before the model is built. */
  reshaper?: 'addToBasket' | 'transferBasket';
}

interface RequestContent {
  headers?: Pairs;
  query?: Pairs;
  body?: unknown;
}

interface OwnRequest {
  cache?: CacheOptions;
  /**
   * `false` if a response from three seconds ago may be outdated, for example if the data changes on the platform.
   * "pending" still shares a request without a response yet, but sends another one if that fails.
   */
  joins?: false | 'pending';
  /** Time limit in milliseconds, if the usual one is too short. */
  patience?: number;
}

/** A request that may share an earlier response, so it can't refresh or clear the cache. */
interface JoiningRequest {
  cache?: CacheOptions & { refresh?: undefined; clear?: undefined };
  joins: true;
  patience?: undefined;
}

/** A read may share an identical request that is pending or has just finished. A change does so only with `joins`. */
export type PlatformRequest = RequestContent & (OwnRequest | JoiningRequest);

/** Returns one pair, or none if there is no value. */
export function optionalPair(name: string, value: string | false | null | undefined): Pairs {
  return value ? [[name, value]] : [];
}

/** Builds a path and encodes the inserted values, so that each stays one segment. */
export function path(parts: TemplateStringsArray, ...values: unknown[]): string {
  return String.raw({ raw: parts }, ...values.map((value) => encodeURIComponent(String(value))));
}

/** Sends the API clients' requests to the platform. Failures are logged and passed on unchanged. */
@Injectable({ providedIn: 'root' })
export class PlatformClient {
  private readonly api = inject(ApiHelper);
  /** The time of the last change for each cache key. */
  private readonly changes = new Map<CacheKey, number>();

  /** Returns the builder's model, or the response body if there is no builder. */
  send<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    const cache: CacheOptions = request.cache ?? {};
    const { headers = [], query = [], body, patience, joins = method === 'get' && this.mayJoin(cache) } = request;
    const rememberChange = () => method !== 'get' && this.rememberChange(cache);
    rememberChange();
    const answer = this.api.gorvelRequest<T>({
      method,
      url,
      headers: this.api.createHeaders([...marks(cache), ...headers]),
      params: this.api.createParams(query),
      body,
      // "response" returns the model.
      observe: cache.builder && 'response',
      share: joins,
      context: patience ? new HttpContext().set(TIME_LIMIT, patience) : undefined,
    });
    // Store the time again, because the platform may have made a slow change only now.
    return firstValueFrom(answer.pipe(finalize(rememberChange)));
  }

  /** Whether a read may share an earlier response. Not right after a change, because a deleted item would reappear. */
  private mayJoin({ key, clear }: CacheOptions): boolean {
    const justChanged = !!key && Date.now() - (this.changes.get(key) ?? 0) < SHARED_FOR_MS;
    return !justChanged && !clear;
  }

  private rememberChange({ key, refresh, clear }: CacheOptions): void {
    const changed = Array.isArray(clear) ? [...clear] : [];
    if (refresh && key) changed.push(key);
    for (const name of changed) this.changes.set(name, Date.now());
  }
}

function marks({ seconds, builder, key, refresh, clear, reshaper }: CacheOptions): Pairs {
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
