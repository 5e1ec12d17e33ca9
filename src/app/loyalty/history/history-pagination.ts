/*
 * Cuts a grouped list to a number of entries counted across its groups, and tells whether the
 * uncut list holds more. Both pipes multiply page by size, so they agree only if they get the same
 * arguments.
 */
import { Pipe, PipeTransform } from '@angular/core';

const PAGE_SIZE = 10;

interface Group<T> {
  items?: T[] | null;
}

/** Returns the first pages of a grouped list, without empty groups. */
@Pipe({ name: 'historyPagination' })
export class HistoryPaginationPipe implements PipeTransform {
  transform<T, G extends Group<T>>(groups: G[] | null | undefined, page = 1, size = PAGE_SIZE): G[] {
    let room = page * size;
    const cut = (groups ?? []).map((group) => {
      const { items } = group;
      const shown = items?.slice(0, room) ?? [];
      // Groups of 4, 4, 0 and 4 with room for 10 leave 6, 2, 2 and 0.
      room -= shown.length;
      return shown.length === items?.length ? group : { ...group, items: shown };
    });
    return cut.filter(({ items }) => items?.length);
  }
}

/** Whether there are more entries after these pages. */
@Pipe({ name: 'historyPaginationDone' })
export class HistoryPaginationDonePipe implements PipeTransform {
  transform<T>(groups: Group<T>[] | null | undefined, page = 1, size = PAGE_SIZE): boolean {
    return (groups ?? []).reduce((count, { items }) => count + (items?.length ?? 0), 0) > page * size;
  }
}
