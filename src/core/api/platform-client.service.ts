import { HttpContext, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { ApiHelper, JOINABLE_MS } from './api-helper.service';
import { PATIENCE } from './native-http.interceptor';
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

/** The keys under which answers and models are stored. */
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

interface RequestContent {
  headers?: Pairs;
  query?: Pairs;
  body?: unknown;
}

interface OwnRequest {
  cache?: CacheMarks;
  /** False for a read of what changes without such marks: an answer of three seconds ago won't do. */
  joins?: false;
  /** How many milliseconds it may take, where the usual time is too short. */
  patience?: number;
}

/** It may get the answer to an earlier request: so it can neither ask for a fresh one nor clear what is stored. */
interface JoiningRequest {
  cache?: CacheMarks & { refresh?: undefined; clear?: undefined };
  joins: true;
  patience?: undefined;
}

/** A read joins an identical one that is under way or was just answered; a change does so only with `joins`. */
export type PlatformRequest = RequestContent & (OwnRequest | JoiningRequest);

/** One pair when there is a value, else none. */
export function optionalPair(name: string, value: string | false | null | undefined): Pairs {
  return value ? [[name, value]] : [];
}

/** A path whose inserted values stay one segment each, whatever signs they hold. */
export function path(parts: TemplateStringsArray, ...values: unknown[]): string {
  return String.raw({ raw: parts }, ...values.map((value) => encodeURIComponent(String(value))));
}

/** Sends the requests of the API clients to the platform. Failures are logged and arrive unchanged. */
@Injectable({ providedIn: 'root' })
export class PlatformClient {
  private readonly api = inject(ApiHelper);
  private readonly models = inject(ResponseCache);
  /** When something under each cache key was last changed. */
  private readonly changes = new Map<CacheKey, number>();

  /** Resolves with what the request's builder made of the answer, or with the plain body when it names no builder. */
  send<T>(method: PlatformMethod, url: string, request: PlatformRequest = {}): Promise<T> {
    const cache: CacheMarks = request.cache ?? {};
    const { headers = [], query = [], body, patience, joins = method === 'get' && this.mayJoin(cache) } = request;
    if (method !== 'get') this.rememberChange(cache);
    const answer = this.api.gorvelRequest<HttpResponse<unknown>>({
      method,
      url,
      headers: this.api.createHeaders([...marks(cache), ...headers]),
      params: this.api.createParams(query),
      body,
      observe: 'response',
      disableResponseMapping: true,
      share: joins,
      context: patience ? new HttpContext().set(PATIENCE, patience) : undefined,
    });
    const resultOf = (response: HttpResponse<unknown>) =>
      cache.builder ? this.models.get(response.headers.get('ui-cache-key')) : response.body;
    return firstValueFrom(answer.pipe(map((response) => resultOf(response) as T)));
  }

  /** Right after a change under its key an earlier answer is out of date: what was deleted would show again. */
  private mayJoin({ key, clear }: CacheMarks): boolean {
    const justChanged = !!key && Date.now() - (this.changes.get(key) ?? 0) < JOINABLE_MS;
    return !justChanged && !clear;
  }

  private rememberChange({ key, refresh, clear }: CacheMarks): void {
    const changed = Array.isArray(clear) ? [...clear] : [];
    if (refresh && key) changed.push(key);
    for (const name of changed) this.changes.set(name, Date.now());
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
