import { Pipe, PipeTransform } from '@angular/core';

export const PAGE_SIZE = 6;

/** The first pages of a list that is there as a whole. */
@Pipe({ name: 'frontendPagination' })
export class FrontendPaginationPipe implements PipeTransform {
  transform<T>(list: T[] | null | undefined, pages: number): T[] {
    return (list ?? []).slice(0, PAGE_SIZE * pages);
  }
}
