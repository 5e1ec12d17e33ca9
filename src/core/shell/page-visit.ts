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

/** Thrown by `until` when the guest leaves the page. Not a failure, so don't show or log it. */
export class PageLeft extends Error {}

/** For a page's work in the background: `void this.load().catch(ignoreLeft)`. */
export function ignoreLeft(failure: unknown): undefined {
  if (!(failure instanceof PageLeft)) throw failure;
}

/** The time while a page is visible. Everything that is started through it ends when the guest leaves the page. */
export class PageVisit {
  readonly over = new Subject<void>();
  readonly isOver = signal(false);

  /** Call this whenever the guest enters the page, because Ionic may reuse it after Back. */
  begin(): void {
    this.isOver.set(false);
  }

  follow<T>(stream: Observable<T>, step: (value: T) => unknown): void {
    this.during(stream).subscribe((value) => step(value));
  }

  after(milliseconds: number, step: () => unknown): void {
    this.follow(timer(milliseconds), step);
  }

  /** Waits for work. Rejects with `PageLeft` if the guest has left the page, or as soon as they leave it. */
  until<T>(work: PromiseLike<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      const complete = () => reject(new PageLeft());
      if (this.isOver()) complete();
      this.during(from(work)).subscribe({ next: resolve, error: reject, complete });
    });
  }

  during<T>(stream: Observable<T>): Observable<T> {
    return stream.pipe(takeUntil(this.over));
  }

  end(): void {
    this.isOver.set(true);
    this.over.next();
  }
}

type Work = () => Promise<unknown>;
/** The effect of new work on running work: `switchMap` replaces it, `exhaustMap` ignores the new one. */
type Policy = <T, R>(project: (value: T) => Observable<R>) => OperatorFunction<T, R>;

/** Runs a page's work of one kind, and tracks its state. */
export class PageWork {
  readonly isRunning = signal(false);
  /** Whether the last work failed. `repeat` runs it again. */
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
