import { Injectable, inject, signal } from '@angular/core';
import { ResponseCache } from '../api/response-cache.service';
import { CoreEnvironment } from '../settings/core-environment';
import { MissingCode } from '../shell/missing-code.service';

/** `unclear`: the order was sent, but neither an answer nor the basket tells whether it arrived. */
type Phase = 'free' | 'running' | 'unclear' | 'placed';

/**
 * One order, one charge: lets a single submission through from its tap to its outcome, whichever button or wallet began it. It
 * outlives the checkout page, for a guest who leaves and comes back must not send the same order again.
 */
@Injectable({ providedIn: 'root' })
export class OrderSubmission {
  private readonly current = signal<Phase>('free');
  private readonly answers = inject(ResponseCache);
  private isSameVisit = () => true;

  readonly phase = this.current.asReadonly();
  /** What is being paid, or was. It stays known when its member logs out. */
  basketId?: string;

  constructor() {
    inject(MissingCode).waitWhile(() => this.current() === 'running' || this.current() === 'unclear');
  }

  /** False when the tap has to be ignored. */
  begin(basketId?: string, from: Phase = 'free'): boolean {
    if (this.current() !== from) return false;
    if (from === 'free') this.basketId = basketId;
    this.isSameVisit = this.answers.sessionCheck();
    this.current.set('running');
    return true;
  }

  end(outcome: Exclude<Phase, 'running'>): void {
    this.current.set(this.isSameGuest() ? outcome : 'free');
  }

  /** A kiosk has forgotten whoever ordered when the next guest stands there: then nothing is told of that order. */
  isSameGuest(): boolean {
    return !CoreEnvironment.isKiosk || this.isSameVisit();
  }

  /** Somebody comes to pay. What became of an earlier order is then settled, and no doubt about it holds up another one. */
  welcome(basketId?: string): void {
    const isOther = this.basketId !== basketId;
    if (this.current() === 'placed' || (this.current() === 'unclear' && isOther)) this.end('free');
  }
}
