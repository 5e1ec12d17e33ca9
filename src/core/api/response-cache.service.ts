import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

/** `ApiHelper` reads a new model at once, so it can be deleted soon. */
const MODEL_LIFETIME_MS = 60_000;

interface StoredAnswer {
  expires: number;
  response: HttpResponse<unknown>;
}

/**
 * Contains the latest model for each cache key, and the platform's responses, which `Cache` manages. Both are here so
 * that one call deletes everything at sign-out.
 */
@Injectable({ providedIn: 'root' })
export class ResponseCache {
  readonly answers = new Map<string, StoredAnswer>();
  private readonly models = new Map<string, { model: unknown; since: number }>();
  private signOuts = 0;

  /** Returns the model, or `deleted` if there is none any more. The caller must know the type of the model. */
  get<T = unknown>(key: string | null, deleted?: unknown): T | undefined {
    const stored = this.models.get(key ?? '');
    return (stored ? stored.model : deleted) as T | undefined;
  }

  set(key: string, model: unknown): void {
    this.sweep();
    this.models.set(key, { model, since: Date.now() });
  }

  delete(key: string): void {
    this.models.delete(key);
  }

  /** Returns a function that checks, after a request, whether the session is the same. If not, ignore the response. */
  sessionCheck(): () => boolean {
    const { signOuts } = this;
    return () => signOuts === this.signOuts;
  }

  clear(): void {
    this.signOuts++;
    this.answers.clear();
    this.models.clear();
  }

  /** Deletes what is outdated, because a tab may stay open for days. */
  private sweep(): void {
    const now = Date.now();
    const inUse = new Set<string | null>();
    for (const [address, { expires, response }] of this.answers) {
      if (expires + MODEL_LIFETIME_MS < now) this.answers.delete(address);
      else inUse.add(response.headers.get('ui-cache-key'));
    }
    for (const [key, { since }] of this.models) {
      if (since + MODEL_LIFETIME_MS < now && !inUse.has(key)) this.models.delete(key);
    }
  }
}
