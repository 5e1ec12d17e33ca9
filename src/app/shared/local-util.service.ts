import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { distinctUntilChanged, map } from 'rxjs/operators';
import { Deferred, UtilService } from '../../core/util/util.service';

/** Promises for busy overlays, and whether one of them shows. */
@Injectable({ providedIn: 'root' })
export class LocalUtilService {
  private readonly util = inject(UtilService);
  private readonly pending = new BehaviorSubject(0);

  /** True while any page waits on a promise of `loadingPromise`. */
  readonly loadingAnimation: Observable<boolean> = this.pending.pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  /** A pending promise: the overlay bound to it stays until its maker calls `resolve`, which may come more than once. */
  loadingPromise(): Deferred {
    const promise = this.util.fakePromise();
    this.pending.next(this.pending.value + 1);
    const done = () => this.pending.next(this.pending.value - 1);
    promise.then(done, done);
    return promise;
  }
}
