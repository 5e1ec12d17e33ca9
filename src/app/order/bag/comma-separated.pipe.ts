import { Pipe, PipeTransform } from '@angular/core';
import { groupDigits } from '../../shared/group-digits';

@Pipe({ name: 'commaSeparated' })
export class CommaSeparatedPipe implements PipeTransform {
  transform(value?: number | null): string {
    return groupDigits(value ?? 0);
  }
}
