import { BaseModel, ModelData } from './base.model';

/** The time a guest wants, read off the restaurant's clock. */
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

  /** The instant at which a clock running at this offset from UTC shows these fields. */
  getDateObject(utcoffset = 0): Date {
    return new Date(Date.UTC(this.year, this.month - 1, this.day, this.hour - utcoffset, this.minute));
  }
}
