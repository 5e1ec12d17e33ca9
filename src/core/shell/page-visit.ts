import { signal } from '@angular/core';
import {
  EMPTY,
  Observable,
  OperatorFunction,
  Subject,
  catchError,
  defer,
  finalize,
  from,
  takeUntil,
  timer,
} from 'rxjs';

/** What whoever waits through `until` hears when the page is left. It is no failure: nothing is told, and nothing done about it. */
export class PageLeft extends Error {}

/** For work of a page that nobody waits for: `void this.load().catch(ignoreLeft)`. */
export function ignoreLeft(failure: unknown): undefined {
  if (!(failure instanceof PageLeft)) throw failure;
}

/** The time that a page is in view. Whatever is begun through it ends with it, so that nothing runs on for a page that was left. */
export class PageVisit {
  readonly over = new Subject<void>();

  follow<T>(stream: Observable<T>, step: (value: T) => unknown): void {
    this.during(stream).subscribe((value) => step(value));
  }

  after(milliseconds: number, step: () => unknown): void {
    this.follow(timer(milliseconds), step);
  }

  /** Whoever waits here for work goes no further once the page has been left: then it fails at once, with `PageLeft`. */
  until<T>(work: PromiseLike<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      const complete = () => reject(new PageLeft());
      this.during(from(work)).subscribe({ next: resolve, error: reject, complete });
    });
  }

  during<T>(stream: Observable<T>): Observable<T> {
    return stream.pipe(takeUntil(this.over));
  }

  end(): void {
    this.over.next();
  }
}

type Work = () => Promise<unknown>;
/** What becomes of new work while there is some: `switchMap` lets it replace the old, `exhaustMap` ignores it. */
type Policy = <T, R>(project: (value: T) => Observable<R>) => OperatorFunction<T, R>;

/** Work of one kind that a page waits for. */
export class PageWork {
  readonly isRunning = signal(false);
  /** Whether the last of it failed, which `repeat` puts right. */
  readonly hasFailed = signal(false);

  private readonly works = new Subject<Work>();
  private latest?: Work;

  constructor(visit: PageVisit, policy: Policy) {
    this.works.pipe(policy((work: Work) => visit.during(this.run(work)))).subscribe();
    visit.over.subscribe(() => this.hasFailed.set(false));
  }

  begin(work: Work): void {
    this.works.next(work);
  }

  repeat(): void {
    if (this.latest) this.begin(this.latest);
  }

  private run(work: Work): Observable<unknown> {
    return defer(() => {
      this.latest = work;
      this.hasFailed.set(false);
      this.isRunning.set(true);
      return work();
    }).pipe(
      catchError((failure) => {
        this.hasFailed.set(!(failure instanceof PageLeft));
        return EMPTY;
      }),
      finalize(() => this.isRunning.set(false)),
    );
  }
}
