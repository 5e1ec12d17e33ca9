import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { first, map } from 'rxjs';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { callbackRoute } from '../util/callback-route';

/** Deletes all data of earlier sign-ins from this browser. */
const OPTIONS = 'location=no,clearcache=yes,cleardata=yes,footer=yes';

/**
 * Opens another site's page above the phone app: `private readonly openPage = callbackBrowser()`, then
 * `this.openPage(address, callback)`. When the site opens the callback, closes the page and opens the callback's route
 * in the app. `exits` contains other final URLs, and the app's page for each.
 */
export function callbackBrowser() {
  const browser = inject(InAppBrowser);
  const router = inject(Router);
  return (address: string, callback?: string | null, exits: Record<string, string> = {}): void => {
    const opened = browser.open(address, OPTIONS);
    const exitOf = (page: string) => Object.keys(exits).find((exit) => callbackRoute(page, exit) !== null);
    const routes = opened.loadStart.pipe(
      map((page) => callbackRoute(page, callback) ?? exits[exitOf(page) ?? ''] ?? null),
    );
    routes.pipe(first((route) => route !== null, null)).subscribe((route) => {
      if (route === null) return;
      void router.navigateByUrl(route);
      opened.close();
    });
  };
}
