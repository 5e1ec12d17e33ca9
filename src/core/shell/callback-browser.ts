import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { first, map } from 'rxjs';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { callbackRoute } from '../util/callback-route';

/** Nothing of an earlier visitor's sign-in may be left in that browser. */
const OPTIONS = 'location=no,clearcache=yes,cleardata=yes,footer=yes';

/**
 * Shows another site's page above the phone app: `private readonly openPage = callbackBrowser()`, then
 * `this.openPage(address, callback)`. Once that site leads to the callback, the app goes on there and the page closes. Where it
 * may end elsewhere too, `exits` names the addresses with the pages of the app that follow.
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
