import { Router } from '@angular/router';

/**
 * Opens another page and returns `false`, for guards that refuse a page.
 *
 * The refused URL must not stay in the history, otherwise Back would open it again, and the guest could never leave. It
 * is already there if the visit started with it, or after Back or Forward. In these cases, and if the refused page
 * should have replaced another, the new page replaces the current entry.
 */
export function sendElsewhere(router: Router, path: unknown[]): false {
  const refused = router.currentNavigation();
  const replaceUrl = !router.navigated || refused?.trigger === 'popstate' || !!refused?.extras.replaceUrl;
  void router.navigate(path, { replaceUrl });
  return false;
}
