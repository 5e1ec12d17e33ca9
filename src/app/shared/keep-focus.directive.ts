import { Directive, ElementRef, afterEveryRender, inject, input } from '@angular/core';

/**
 * For places where things come and go: `<ul keepFocus="li">`. When the button that was used goes with its line, or gives way to
 * what it has brought, keyboard and screen reader go on with what stands there now: the next of the elements that are named
 * here, else the last one, and the nearest heading when none is left.
 */
@Directive({
  selector: '[keepFocus]',
  // Not every browser gives the focus to a button that is tapped.
  host: { '(focusin)': 'remember($event)', '(click)': 'remember($event)' },
})
export class KeepFocusDirective {
  readonly keepFocus = input.required<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private used?: { control: Element; place: number };

  constructor() {
    // Whoever hears of the focus may change the page again, so that it moves after the drawing, not within.
    afterEveryRender(() => this.used?.control.isConnected === false && queueMicrotask(() => this.goOn()));
  }

  protected remember({ target }: Event): void {
    const control = (target as Element).closest('a, button, input');
    if (!control) return;
    const isBefore = (entry: Element) => entry.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING;
    this.used = { control, place: Math.max(this.entries().filter(isBefore).length - 1, 0) };
  }

  private goOn(): void {
    const focused = document.activeElement;
    // A dialog that is still open gives the focus back when it closes.
    if (!this.used || focused?.closest('ion-modal, ion-alert')) return;
    const { place } = this.used;
    this.used = undefined;
    if (focused && focused !== document.body) return;
    const entries = this.entries();
    [entries[place], entries.at(-1), ...this.headings()].some(takesFocus);
  }

  /** The nearest comes first. */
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

/** What is hidden takes none. */
function takesFocus(element?: HTMLElement): boolean {
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus();
  return !!element && document.activeElement === element;
}
