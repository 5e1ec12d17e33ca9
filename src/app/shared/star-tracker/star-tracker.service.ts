import { Injectable, signal } from '@angular/core';

/** The tracker counts and fills before the member's eyes once while the app runs; after that it shows how things stand. */
@Injectable({ providedIn: 'root' })
export class StarTrackerService {
  private readonly loaded = signal(false);
  readonly isLoaded = this.loaded.asReadonly();

  setLoaded(): void {
    this.loaded.set(true);
  }
}
