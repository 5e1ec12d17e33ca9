import { Injectable, signal } from '@angular/core';

/** Remembers that the star tracker was animated, because that happens only once per start of the app. */
@Injectable({ providedIn: 'root' })
export class StarTrackerService {
  private readonly loaded = signal(false);
  readonly isLoaded = this.loaded.asReadonly();

  setLoaded(): void {
    this.loaded.set(true);
  }
}
