import { Injectable } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';

/** The target to which the page should scroll. */
@Injectable({ providedIn: 'root' })
export class ScrollService {
  private readonly target = new BehaviorSubject<unknown>(null);

  /** Emits the current target, then each new one. */
  scrollSubscription(): Observable<unknown> {
    return this.target.asObservable();
  }

  scrollTo(target: unknown): void {
    this.target.next(target);
  }
}
