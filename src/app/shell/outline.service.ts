import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** The outline in index.html, which the guest can use until the app has rendered the first page. */
@Injectable({ providedIn: 'root' })
export class Outline {
  private readonly leaving = new Subject<void>();
  /** Emits before the outline is removed, so that the page can continue what the guest has begun there. */
  readonly left = this.leaving.asObservable();

  remove(): void {
    this.leaving.next();
    this.leaving.complete();
    document.getElementById('outline')?.remove();
  }
}
