import { inject } from '@angular/core';
import { CanDeactivateFn, NavigationEnd, Router } from '@angular/router';
import { filter, take } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { FreshStartService, isFreshStart } from './fresh-start';

/** The pages where this guest or the next one can sign in or join. */
const SIGN_IN = /^\/account\/(login|signup)(?![^/?#])/;

/**
 * Ends the visit when a guest leaves the confirmation at a kiosk, because the next guest may have tapped. So each link,
 * and Back, opens the first page, except links to the sign-in.
 */
export const visitEndGuard: CanDeactivateFn<unknown> = (_page, _route, _current, { url }) => {
  if (!CoreEnvironment.isKiosk) return true;
  const router = inject(Router);
  const freshStart = inject(FreshStartService);
  if (!isFreshStart(router)) {
    freshStart.begin(SIGN_IN.test(url) ? url : '/');
    return false;
  }
  // Until the next page is open, the confirmation needs its data. After that, a second tap could open a member's page.
  const nextPage = router.events.pipe(
    filter((event) => event instanceof NavigationEnd),
    take(1),
  );
  nextPage.subscribe(() => freshStart.forgetGuest());
  return true;
};
