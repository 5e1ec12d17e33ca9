import { DestroyRef, ElementRef, inject } from '@angular/core';
import { fromEvent } from 'rxjs';

/** Ionic's event, which calls only the handler with the highest priority. */
type Press = CustomEvent<{ register(priority: number, answer: () => void): void }>;

/** Above pages, and below dialogs, for which Ionic uses 100. */
const PRIORITY = 50;

/** Lets the phone's back button first close an element over the page, and only then leave the page. */
export function closeOnBack(isOpen: () => boolean, close: () => void): void {
  const { nativeElement: element } = inject<ElementRef<HTMLElement>>(ElementRef);
  const presses = fromEvent<Press>(document, 'ionBackButton').subscribe(({ detail }) => {
    // A hidden page keeps its element open.
    if (isOpen() && !element.closest('.ion-page-hidden')) detail.register(PRIORITY, close);
  });
  inject(DestroyRef).onDestroy(() => presses.unsubscribe());
}
