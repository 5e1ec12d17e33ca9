import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

export interface StoredAnswer {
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
  /** Changes at sign-out: an answer asked for earlier belongs to somebody else. */
  era = 0;
  private readonly models = new Map<string, unknown>();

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

  clear(): void {
    this.era++;
    this.answers.clear();
    this.models.clear();
  }
}
