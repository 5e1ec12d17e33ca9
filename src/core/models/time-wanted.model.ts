import { BaseModel, ModelData } from './base.model';

/** A wanted time, in the restaurant's time zone. */
export class TimeWanted extends BaseModel {
  year: number = null!;
  /** 1 to 12 */
  month: number = null!;
  day: number = null!;
  hour: number = null!;
  minute: number = null!;
  ismanualfire = false;

  constructor(data?: ModelData<TimeWanted> | null) {
    super();
    this.initialize(data);
  }

  /** Converts this local time to a `Date`. `utcoffset` is in hours. */
  getDateObject(utcoffset = 0): Date {
    return new Date(Date.UTC(this.year, this.month - 1, this.day, this.hour - utcoffset, this.minute));
  }
}
