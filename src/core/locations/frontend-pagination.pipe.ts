import { Pipe, PipeTransform } from '@angular/core';

export const PAGE_SIZE = 6;

/** Returns the first pages of a completely loaded list. */
@Pipe({ name: 'frontendPagination' })
export class FrontendPaginationPipe implements PipeTransform {
  transform<T>(list: T[] | null | undefined, pages: number): T[] {
    return (list ?? []).slice(0, PAGE_SIZE * pages);
  }
}
