import { Provider } from '@angular/core';
import { ROUTES, Routes } from '@angular/router';

/**
 * The routes of a lazily loaded module. `RouterModule.forChild` says the same, but that module brings all of the router's
 * options into the first page, 11 kB.
 */
export function childRoutes(routes: Routes): Provider {
  return { provide: ROUTES, multi: true, useValue: routes };
}
