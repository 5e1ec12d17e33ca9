import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { orderingFailure } from '../../core/util/ordering-failure';

const NO_DRIVER = 'No delivery services are available to handle this order at this time';

/** Remembers that the last order for delivery failed because no service would take it. */
@Injectable({ providedIn: 'root' })
export class GlobalErrorStateService {
  private readonly dispatchOrderErrorState = new BehaviorSubject(false);
  readonly dispatchOrderErrorState$ = this.dispatchOrderErrorState.asObservable();

  /** Any other error, and none, takes the mark away. Answers whether there is one now. */
  setDispatchOrderError(error: unknown): boolean {
    const isMarked = orderingFailure(error).message.includes(NO_DRIVER);
    this.dispatchOrderErrorState.next(isMarked);
    return isMarked;
  }
}
