import { Directive, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { filter } from 'rxjs';

/**
 * Sets the focus on a new page: to its heading, or to the last focused control if the guest returns. Ionic's own
 * `focusManagerPriority` removes that control from the tab order, see
 * https://github.com/ionic-team/ionic-framework/issues/29875.
 */
@Directive({ selector: 'ion-router-outlet' })
export class PageFocusDirective {
  private readonly lastFocused = new WeakMap<HTMLElement, HTMLElement>();
  private page?: HTMLElement;
  /** What had the focus when the page began to open. */
  private opener?: Element | null;
  /** Waits for a heading that appears with the page's data. */
  private readonly changes = inject(NgZone).runOutsideAngular(
    () => new MutationObserver(() => this.findHeading(this.page!)),
  );

  constructor() {
    const outlet = inject(IonRouterOutlet);
    outlet.stackWillChange.pipe(takeUntilDestroyed()).subscribe(({ enteringView }) => {
      this.changes.disconnect();
      this.opener = document.activeElement;
      if (this.page) this.lastFocused.set(this.page, this.opener as HTMLElement);
      // Otherwise another Enter would use the control again while its page is closing.
      if (this.page?.contains(this.opener)) (this.opener as HTMLElement).blur();
      this.page = enteringView.element;
    });
    // The browser handles the first page itself, unless the guest has used a link in the outline of index.html.
    outlet.stackDidChange
      .pipe(
        filter((_, index) => index > 0 || !!document.activeElement?.matches('#outline a')),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.arrive());
  }

  private arrive(): void {
    const focused = document.activeElement as HTMLElement;
    if (!this.page || this.page.contains(focused) || focused.closest('ion-modal, ion-alert')) return;
    // While the page was opening, the guest may have moved the focus to the tab bar or the menu drawer.
    if (focused !== this.opener && focused !== document.body && !focused.closest('ion-router-outlet')) return;
    focused.blur();
    const control = this.lastFocused.get(this.page);
    if (control && this.page.contains(control)) control.focus({ preventScroll: true });
    this.findHeading(this.page);
  }

  /** Focuses the heading, unless the guest has already moved the focus. */
  private findHeading(page: HTMLElement): void {
    this.changes.disconnect();
    if (document.activeElement !== document.body) return;
    const heading = page.querySelector('h1');
    if (!heading) return this.changes.observe(page, { childList: true, subtree: true });
    heading.tabIndex = -1;
    heading.focus({ preventScroll: true });
  }
}
