import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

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
  private readonly models = new Map<string, unknown>();
  private signOuts = 0;

  /** The caller names the kind of model that its request builds. */
  get<T = unknown>(key: string | null): T | undefined {
    return this.models.get(key ?? '') as T | undefined;
  }

  set(key: string, model: unknown): void {
    this.models.set(key, model);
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
}
