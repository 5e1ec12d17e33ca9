import type { Router } from '@angular/router';

/**
 * For work that ends on another page: answers later whether the guest still is where she was when it began, and not on her way
 * elsewhere. Who has left is not moved any more.
 */
export function stayCheck(router: Router): () => boolean {
  const { url } = router;
  return () => router.url === url && !router.currentNavigation();
}
