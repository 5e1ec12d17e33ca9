import { Pipe, PipeTransform } from '@angular/core';
import { Dayjs, zonedTime } from '../../../core/util/date';

/** When an order is ready, in capitals: "05:30 PM FRIDAY, MAR 08". */
@Pipe({ name: 'formatReadyTime' })
export class FormatReadyTimePipe implements PipeTransform {
  transform(time?: Dayjs | string | null): string {
    return zonedTime(time)?.format('hh:mm a dddd, MMM DD').toUpperCase() ?? '';
  }
}
