import { Router } from '@angular/router';

/** The features come one by one: nothing leads to a page that the app doesn't have. */
export function hasFeature(router: Router, route: string): boolean {
  return router.config.some(({ path }) => path === route.split('/')[1]);
}
