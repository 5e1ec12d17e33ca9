import { Injectable } from '@angular/core';
import { Dayjs, dayjs } from './date';
import { Logger } from './logger.service';

/** What time it is, for everybody who asks; it can be stopped to see the app at another hour. */
@Injectable({ providedIn: 'root' })
export class Clock {
  /** Stops the clock at the time below. */
  DEBUG = false;
  DEBUG_TIME_TRAVEL_TO = dayjs().startOf('day').hour(6);

  private readonly logger = new Logger('Clock');

  getNow(): Dayjs {
    if (!this.DEBUG) return dayjs();
    this.logger.log(`The clock is stopped at ${this.DEBUG_TIME_TRAVEL_TO.format()}`);
    return this.DEBUG_TIME_TRAVEL_TO;
  }
}
