import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Reports that the member's token is missing or refused. `AppStateActions` then signs the member out. */
@Injectable({ providedIn: 'root' })
export class SessionEnd {
  private readonly ends = new Subject<void>();

  readonly ended = this.ends.asObservable();

  report(): void {
    this.ends.next();
  }
}
