import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { orderingFailure } from '../../core/util/ordering-failure';

const NO_DRIVER = 'No delivery services are available to handle this order at this time';

/** Stores whether the last delivery failed because no delivery service accepted it. */
@Injectable({ providedIn: 'root' })
export class GlobalErrorStateService {
  private readonly dispatchOrderErrorState = new BehaviorSubject(false);
  readonly dispatchOrderErrorState$ = this.dispatchOrderErrorState.asObservable();

  /** Stores `false` for other errors and `null`. */
  setDispatchOrderError(error: unknown): void {
    this.dispatchOrderErrorState.next(orderingFailure(error).message.includes(NO_DRIVER));
  }
}
