import type { Router } from '@angular/router';

/**
 * Returns a function that checks whether the guest is still on this page and isn't leaving it. Use it before work opens
 * another page, because a guest who has left must stay where they are. A `PageVisit` ends only when the next page has
 * loaded, which is too late for this.
 */
export function stayCheck(router: Router): () => boolean {
  const { url } = router;
  return () => router.url === url && !router.currentNavigation();
}
