import { ApplicationRef, NgZone, inject } from '@angular/core';

/**
 * Returns a function that renders all changes at once. Pages call it when they are entered and have their data. Otherwise
 * Ionic could show a page before Angular's next update, and the guest would see an unfinished page for a moment.
 */
export function renderNow(): () => void {
  const [app, zone] = [inject(ApplicationRef), inject(NgZone)];
  return () => zone.run(() => app.tick());
}
