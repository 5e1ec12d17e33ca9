import { Directive, ElementRef, afterEveryRender, inject, input } from '@angular/core';

/**
 * Keeps the focus in content that changes: `<ul keepFocus="li">`. If the last used control is removed, focuses the
 * entry that is now in its place, else the last entry, else the nearest heading.
 */
@Directive({
  selector: '[keepFocus]',
  // Also on `click`, because Safari doesn't focus a tapped button: https://github.com/reactjs/react-modal/issues/389
  host: { '(focusin)': 'remember($event)', '(click)': 'remember($event)' },
})
export class KeepFocusDirective {
  readonly keepFocus = input.required<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private used?: { control: Element; index: number };

  constructor() {
    // Move the focus after the rendering, because focus handlers may change the page again.
    afterEveryRender(() => this.used?.control.isConnected === false && queueMicrotask(() => this.restoreFocus()));
  }

  protected remember({ target }: Event): void {
    const control = (target as Element).closest('a, button, input');
    if (!control) return;
    const isBefore = (entry: Element) => entry.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING;
    this.used = { control, index: Math.max(this.entries().filter(isBefore).length - 1, 0) };
  }

  private restoreFocus(): void {
    const focused = document.activeElement;
    // Wait until the dialog is closed, because it needs the focus.
    if (!this.used || focused?.closest('ion-modal, ion-alert')) return;
    const { index } = this.used;
    this.used = undefined;
    if (focused && focused !== document.body) return;
    const entries = this.entries();
    [entries[index], entries.at(-1), ...this.headings()].some(tryToFocus);
  }

  /** Returns the headings above or in the list, the nearest first. */
  private headings(): HTMLElement[] {
    const page = this.host.closest('ion-content') ?? this.host;
    const isAbove = (heading: Element) =>
      this.host.compareDocumentPosition(heading) &
      (Node.DOCUMENT_POSITION_PRECEDING | Node.DOCUMENT_POSITION_CONTAINED_BY);
    return [...page.querySelectorAll<HTMLElement>('h1, h2, h3')].filter(isAbove).reverse();
  }

  private entries(): HTMLElement[] {
    return [...this.host.querySelectorAll<HTMLElement>(this.keepFocus())];
  }
}

/** Returns whether the element has the focus now. A hidden element can't be focused. */
function tryToFocus(element?: HTMLElement): boolean {
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus();
  return !!element && document.activeElement === element;
}
