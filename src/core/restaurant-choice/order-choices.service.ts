import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { take } from 'rxjs';
import { ResponseCache } from '../api/response-cache.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { hasHandOff, missingLines } from '../facade/made-changes';
import { Basket } from '../models/basket.model';
import { PageVisit } from '../shell/page-visit';
import { stayCheck, untilArrived, urlAhead } from '../shell/stay-check';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** Thrown if the guest has replaced the choice. Not a failure, so don't show or log it. */
export class ChoiceReplaced extends Error {}

/** A guest's choice of a restaurant or a delivery address. Wait for each of its steps with `until` or `change`. */
export interface OrderChoice {
  /** Whether the guest is still on the page of the choice. Only then may the choice open another page. */
  readonly isOnPage: () => boolean;
  /** Whether the choice still counts. Only needed where nothing is awaited, for example when a dialog opens. */
  readonly counts: () => boolean;
  /** Waits for work, which may fail. Throws `ChoiceReplaced` instead if the choice no longer counts. */
  readonly until: <T>(work: Promise<T>) => Promise<T>;
  /** Changes the bag, like `until`. Doesn't call `step` if the choice no longer counts. */
  readonly change: <T>(step: () => Promise<T>) => Promise<T>;
}

/** Decides whether a guest's choice may still change the bag, ask or tell something. */
@Injectable({ providedIn: 'root' })
export class OrderChoices {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly answers = inject(ResponseCache);
  private readonly router = inject(Router);
  private count = 0;
  private underWay?: Promise<boolean>;

  /**
   * Starts a choice in the finder, which `apply` carries out. Call this at the tap, before the first request. The choice
   * counts until the guest signs out, chooses again in the finder, or changes restaurant or hand-off on another page.
   * `apply` returns `false` if it has shown a failure on another page.
   */
  async make(apply: (choice: OrderChoice) => Promise<boolean>): Promise<void> {
    const made = apply(this.choiceInFinder()).catch((failure) => {
      if (!(failure instanceof ChoiceReplaced)) throw failure;
      return true;
    });
    const hasSucceeded = made.catch(() => false);
    this.underWay = hasSucceeded;
    await hasSucceeded;
    if (this.underWay === hasSucceeded) this.underWay = undefined;
    await made;
  }

  /**
   * Waits for the choice that is under way in the finder, because until then, the order may still have the old address.
   * Returns `false` if the choice has failed.
   */
  async settled(): Promise<boolean> {
    return (await this.underWay) ?? true;
  }

  /**
   * Starts the choice of the restaurant in the URL, which `apply` carries out. It counts until the guest leaves the
   * restaurant. Then this throws `PageLeft`.
   */
  async follow(visit: PageVisit, apply: (choice: OrderChoice) => Promise<void>): Promise<void> {
    // The menu of a restaurant has several URLs.
    const restaurant = () => urlAhead(this.router).split('/', 3).join('/');
    const current = restaurant();
    let isOver = visit.isOver();
    visit.over.pipe(take(1)).subscribe(() => (isOver = true));
    const isHere = () => !isOver && restaurant() === current;
    const made = apply(this.choice(isHere, isHere)).catch(async (failure) => {
      if (!(failure instanceof ChoiceReplaced)) throw failure;
      // If the next page can't be opened, the guest stays, so start again. Otherwise, the visit ends in a moment.
      await untilArrived(this.router);
      return isHere() ? this.follow(visit, apply) : new Promise<never>(() => undefined);
    });
    await visit.until(made);
  }

  private choiceInFinder(): OrderChoice {
    const number = ++this.count;
    const isSameSession = this.answers.sessionCheck();
    const [isHere, arrival] = [stayCheck(this.router), this.router.lastSuccessfulNavigation()];
    // A guest who has left and returned may be choosing again.
    const isOnPage = () => isHere() && this.router.lastSuccessfulNavigation() === arrival;
    /** The bag with this choice's own changes. */
    let { basket } = this.state();
    const read = () => void ({ basket } = this.state());
    // Changes that are queued now don't replace the choice, but later ones do.
    const remember = () => this.actions.knownBasket().then(read, read);
    void remember();
    const counts = () =>
      number === this.count && isSameSession() && (isOnPage() || !isOtherOrder(this.state().basket, basket));
    return this.choice(isOnPage, counts, remember);
  }

  /** `remember` is called when the choice itself changes the bag. */
  private choice(isOnPage: () => boolean, counts: () => boolean, remember?: () => Promise<void>): OrderChoice {
    const until = async <T>(work: Promise<T>): Promise<T> => {
      await Promise.allSettled([work]);
      // On another page, the guest may have begun a change that replaces the choice.
      while (!isOnPage() && this.actions.isUpdatingBasket()) await this.actions.knownBasket().catch(() => undefined);
      if (!counts()) throw new ChoiceReplaced();
      return work;
    };
    const change = async <T>(step: () => Promise<T>): Promise<T> => {
      await until(Promise.resolve());
      const made = step();
      const remembered = remember?.();
      return until(made.finally(() => remembered));
    };
    return { isOnPage, counts, until, change };
  }
}

/** Whether the guest has moved the bag, changed its hand-off or reordered since it was `old`. */
function isOtherOrder(now: Basket | null | undefined, old: Basket | null | undefined): boolean {
  if (!now) return false;
  if (now.vendorid !== old?.vendorid) return true;
  if (now.id === old.id) return !hasHandOff(old.deliverymode, old.deliveryaddress)(now);
  // A new basket with the old items only replaces an expired one.
  return now.isFilled() && (!old.isFilled() || missingLines(old.products, now.products).length > 0);
}
