import { signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, debounceTime, switchMap, tap } from 'rxjs';
import { Category } from '../models/category.model';
import { Product } from '../models/product.model';
import { Logger } from '../util/logger.service';

const logger = new Logger('MenuSearch');

/** Searches products while the guest types. Ends with the page that creates it. */
export class MenuSearch {
  /** The content of the field. */
  readonly term = signal('');
  /** The found products by category; `null` without a search term. */
  readonly results = signal<Product[][] | null>(null);
  readonly isRunning = signal(false);
  private readonly terms = new Subject<string>();

  constructor(find: (term: string) => Promise<Product[][] | null>) {
    this.terms
      .pipe(
        tap(() => this.isRunning.set(true)),
        debounceTime(700),
        switchMap((term) =>
          // The stream must continue with the next term.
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
 * Products of a category that match the term or, without `wholeTerm`, one of its words. Searches name, description and
 * metadata whose key contains `metaKey`. If there are sub-categories, only searches those.
 */
export function stripProds(term: string, category: Category, metaKey: string, wholeTerm = false): Product[] {
  if (category.categories.length) {
    return category.categories.flatMap((child) => stripProds(term, child, metaKey, wholeTerm));
  }
  const whole = term.trim().toLowerCase();
  const wanted = [whole, ...(wholeTerm ? [] : whole.split(/\s+/))].filter(Boolean);
  return category.products.filter((product) => {
    const tags = (product.metadata ?? []).filter(({ key }) => key?.includes(metaKey)).map(({ value }) => value);
    const texts = [product.name, product.description, ...tags].map((text) => text?.toLowerCase());
    return wanted.some((word) => texts.some((text) => text?.includes(word)));
  });
}

/** One list per category, the longest first. */
export function groupByCategory(products: Product[]): Product[][] {
  const groups = new Map<unknown, Product[]>();
  for (const product of products) {
    const id = product.category?.id;
    groups.set(id, [...(groups.get(id) ?? []), product]);
  }
  return [...groups.values()].sort((one, other) => other.length - one.length);
}
