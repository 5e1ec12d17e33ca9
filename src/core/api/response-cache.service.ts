import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

/** Whoever asked takes the model as soon as it is there. */
const TO_TAKE_MS = 60_000;

interface StoredAnswer {
  expires: number;
  response: HttpResponse<unknown>;
}

/**
 * What the app remembers of the platform's answers: the model last built under each cache key, and the answers
 * themselves, whose rules are those of `Cache`. Both stand here so that one call forgets everything at sign-out.
 */
@Injectable({ providedIn: 'root' })
export class ResponseCache {
  readonly answers = new Map<string, StoredAnswer>();
  private readonly models = new Map<string, { model: unknown; since: number }>();
  private signOuts = 0;

  /** The caller names the kind of model that its request builds. */
  get<T = unknown>(key: string | null): T | undefined {
    return this.models.get(key ?? '')?.model as T | undefined;
  }

  set(key: string, model: unknown): void {
    this.sweep();
    this.models.set(key, { model, since: Date.now() });
  }

  delete(key: string): void {
    this.models.delete(key);
  }

  /** Tells later whether somebody has signed out since: then an answer asked for before is not for the next person. */
  sessionCheck(): () => boolean {
    const { signOuts } = this;
    return () => signOuts === this.signOuts;
  }

  clear(): void {
    this.signOuts++;
    this.answers.clear();
    this.models.clear();
  }

  /** Nobody is served any more by what is out of date: a tab that stays open for days must not grow with it. */
  private sweep(): void {
    const now = Date.now();
    const inUse = new Set<string | null>();
    for (const [address, { expires, response }] of this.answers) {
      if (expires + TO_TAKE_MS < now) this.answers.delete(address);
      else inUse.add(response.headers.get('ui-cache-key'));
    }
    for (const [key, { since }] of this.models) {
      if (since + TO_TAKE_MS < now && !inUse.has(key)) this.models.delete(key);
    }
  }
}
