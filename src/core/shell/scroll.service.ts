import { Injectable } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';

/** Where the page shall scroll to. */
@Injectable({ providedIn: 'root' })
export class ScrollService {
  private readonly target = new BehaviorSubject<unknown>(null);

  /** Tells the current target at once, and then each new one. */
  scrollSubscription(): Observable<unknown> {
    return this.target.asObservable();
  }

  scrollTo(target: unknown): void {
    this.target.next(target);
  }
}
