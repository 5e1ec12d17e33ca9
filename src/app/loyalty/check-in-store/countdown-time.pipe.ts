/*
 * Turns whole seconds into minutes and two-digit seconds, so 65 becomes "1:05".
 */
import { Pipe, PipeTransform } from '@angular/core';

/** Formats 899 seconds as "14:59". */
@Pipe({ name: 'countdownTimePipe' })
export class CountdownTimePipe implements PipeTransform {
  transform(seconds: number): string {
    // Minutes don't roll over into hours: 3600 gives "60:00".
    return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  }
}
