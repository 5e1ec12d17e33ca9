import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Where requests tell that the platform takes the member's token no more. `AppStateActions` listens and signs out. */
@Injectable({ providedIn: 'root' })
export class SessionEnd {
  private readonly ends = new Subject<void>();

  readonly ended = this.ends.asObservable();

  tell(): void {
    this.ends.next();
  }
}
