import { DestroyRef, ElementRef, NgZone, Signal, afterNextRender, inject, signal } from '@angular/core';
import { wideWindow } from './wide-window';

/**
 * Whether a page should render what is below the first screen of a phone. `true` after the first screen was painted, so
 * that the guest sees it sooner. A wide window shows everything at once.
 */
export function restOfPage(): Signal<boolean> {
  const isDue = signal(wideWindow()());
  const { classList } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const [zone, page] = [inject(NgZone), inject(DestroyRef)];
  // Ionic hides a new page until it is ready.
  const waitForPage = () =>
    requestAnimationFrame(() => {
      if (classList.contains('ion-page-invisible') && !page.destroyed) waitForPage();
      else setTimeout(() => isDue.set(true));
    });
  if (!isDue()) afterNextRender(() => zone.runOutsideAngular(waitForPage));
  return isDue;
}
