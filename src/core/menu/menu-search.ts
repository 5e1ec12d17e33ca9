import { signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, debounceTime, switchMap, tap } from 'rxjs';
import { Category } from '../models/category.model';
import { Product } from '../models/product.model';
import { Logger } from '../util/logger.service';

const logger = new Logger('MenuSearch');

/** Looks for products while the guest types. Made by a page, and ends with it. */
export class MenuSearch {
  /** As it stands in the field. */
  readonly term = signal('');
  /** One list for each category; null while nothing is looked for. */
  readonly results = signal<Product[][] | null>(null);
  readonly isRunning = signal(false);
  private readonly terms = new Subject<string>();

  constructor(find: (term: string) => Promise<Product[][] | null>) {
    this.terms
      .pipe(
        tap(() => this.isRunning.set(true)),
        debounceTime(700),
        switchMap((term) =>
          // The search goes on with the next word.
          find(term).catch((failure) => {
            logger.error('The menu could not be searched', failure);
            return [];
          }),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((results) => {
        this.results.set(results);
        this.isRunning.set(false);
      });
  }

  lookFor(term: string): void {
    this.term.set(term);
    this.terms.next(term);
  }
}

/**
 * The products of a category that answer to the term, or to one word of it unless `wholeTerm` is set: by name, description or a
 * metadata entry whose key holds `metaKey`. Of a category with sub-categories only those are searched.
 */
export function stripProds(term: string, category: Category, metaKey: string, wholeTerm = false): Product[] {
  if (category.categories?.length) {
    return category.categories.flatMap((child) => stripProds(term, child, metaKey, wholeTerm));
  }
  const whole = term.trim().toLowerCase();
  const wanted = [whole, ...(wholeTerm ? [] : whole.split(/\s+/))].filter(Boolean);
  return (category.products ?? []).filter((product) => {
    const tags = (product.metadata ?? []).filter(({ key }) => key.includes(metaKey)).map(({ value }) => value);
    const texts = [product.name?.toLowerCase(), product.description?.toLowerCase(), ...tags];
    return wanted.some((word) => texts.some((text) => text?.includes(word)));
  });
}

/** One list for each category that the products stand in, the longest first. */
export function groupByCategory(products: Product[]): Product[][] {
  const groups = new Map<unknown, Product[]>();
  for (const product of products) {
    const id = product.category?.id;
    groups.set(id, [...(groups.get(id) ?? []), product]);
  }
  return [...groups.values()].sort((one, other) => other.length - one.length);
}
