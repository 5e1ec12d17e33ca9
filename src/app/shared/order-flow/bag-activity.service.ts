import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Whether the bag is the open page. */
@Injectable({ providedIn: 'root' })
export class BagActivityService {
  private readonly pageActive = new BehaviorSubject(false);
  readonly bagPageIsActive$ = this.pageActive.asObservable();

  setActivity(active: boolean): void {
    this.pageActive.next(active);
  }
}
