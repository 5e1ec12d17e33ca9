import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { distinctUntilChanged, map } from 'rxjs/operators';
import { Deferred, UtilService } from '../../core/util/util.service';

/** Creates promises for busy overlays, and tracks whether any is pending. */
@Injectable({ providedIn: 'root' })
export class LocalUtilService {
  private readonly util = inject(UtilService);
  private readonly pending = new BehaviorSubject(0);

  /** Whether any promise of `loadingPromise` is pending. */
  readonly loadingAnimation: Observable<boolean> = this.pending.pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  /** Returns a promise for an overlay, which is shown until the caller calls `resolve`. */
  loadingPromise(): Deferred {
    const promise = this.util.fakePromise();
    this.pending.next(this.pending.value + 1);
    const done = () => this.pending.next(this.pending.value - 1);
    promise.then(done, done);
    return promise;
  }
}
