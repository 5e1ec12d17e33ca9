import { Directive, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { skip } from 'rxjs';

/**
 * Takes keyboard and screen reader along to each new page: to its heading, or to where they were on a page that they return to.
 * Ionic's own `focusManagerPriority` leaves the control that it returns to out of the tab order.
 */
@Directive({ selector: 'ion-router-outlet' })
export class PageFocusDirective {
  private readonly lastFocused = new WeakMap<HTMLElement, HTMLElement>();
  private page?: HTMLElement;
  /** A heading may come with the page's data. */
  private readonly changes = inject(NgZone).runOutsideAngular(
    () => new MutationObserver(() => this.findHeading(this.page!)),
  );

  constructor() {
    const outlet = inject(IonRouterOutlet);
    outlet.stackWillChange.pipe(takeUntilDestroyed()).subscribe(({ enteringView }) => {
      this.changes.disconnect();
      if (this.page) this.lastFocused.set(this.page, document.activeElement as HTMLElement);
      this.page = enteringView.element;
    });
    // The browser itself leads to the first page.
    outlet.stackDidChange.pipe(skip(1), takeUntilDestroyed()).subscribe(() => this.arrive());
  }

  private arrive(): void {
    const focused = document.activeElement as HTMLElement;
    if (!this.page || this.page.contains(focused) || focused.closest('ion-modal, ion-alert')) return;
    focused.blur();
    const control = this.lastFocused.get(this.page);
    if (control && this.page.contains(control)) control.focus({ preventScroll: true });
    this.findHeading(this.page);
  }

  /** Gives the heading the focus, unless the reader has moved it somewhere already. */
  private findHeading(page: HTMLElement): void {
    this.changes.disconnect();
    if (document.activeElement !== document.body) return;
    const heading = page.querySelector('h1');
    if (!heading) return this.changes.observe(page, { childList: true, subtree: true });
    heading.tabIndex = -1;
    heading.focus({ preventScroll: true });
  }
}
