import { Provider } from '@angular/core';
import { ROUTES, Routes } from '@angular/router';

/** Provides the routes of a lazily loaded module. `RouterModule.forChild` would add 11 kB to the first page. */
export function childRoutes(routes: Routes): Provider {
  return { provide: ROUTES, multi: true, useValue: routes };
}
