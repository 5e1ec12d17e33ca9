import { Router } from '@angular/router';

/**
 * What a guard does with a visitor whom it refuses: it opens another page and answers false.
 *
 * The refused address must not stay in the history behind the new page, or Back would run into the guard again and the visitor
 * could never leave. It stands there when the visit began with it or when Back or Forward led to it.
 */
export function sendElsewhere(router: Router, path: unknown[]): false {
  const refused = router.currentNavigation();
  const replaceUrl = !router.navigated || refused?.trigger === 'popstate' || !!refused?.extras.replaceUrl;
  void router.navigate(path, { replaceUrl });
  return false;
}
