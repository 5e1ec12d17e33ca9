import { DestroyRef, ElementRef, inject } from '@angular/core';
import { fromEvent } from 'rxjs';

/** Ionic's own: whoever has registered with the highest priority gets the press. */
type Press = CustomEvent<{ register(priority: number, answer: () => void): void }>;

/** Above the page, and below the dialogs, for which Ionic takes 100. */
const PRIORITY = 50;

/** For a component that opens something over its page: a phone's back button closes that before it leaves the page. */
export function closeOnBack(isOpen: () => boolean, close: () => void): void {
  const { nativeElement: element } = inject<ElementRef<HTMLElement>>(ElementRef);
  const presses = fromEvent<Press>(document, 'ionBackButton').subscribe(({ detail }) => {
    // A page that waits behind another one keeps open what it had.
    if (isOpen() && !element.closest('.ion-page-hidden')) detail.register(PRIORITY, close);
  });
  inject(DestroyRef).onDestroy(() => presses.unsubscribe());
}
