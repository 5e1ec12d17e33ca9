import { Provider } from '@angular/core';
import { ROUTES, Routes } from '@angular/router';

/** Provides the routes of a lazily loaded module, without the directives that `RouterModule.forChild` would load. */
export function childRoutes(routes: Routes): Provider {
  return { provide: ROUTES, multi: true, useValue: routes };
}
