import { Routes } from '@angular/router';
import { finderPage } from '../location/finder-page';
import { ORDER_ONLINE, pageData } from '../page-data';
import { AppHomeGuard } from './app-home.guard';

/** The router takes the first row that uses up the whole address, so a named page stands before ":product". */
export const CustomOrderRoutes: Routes = [
  {
    path: 'app-home',
    loadComponent: () => import('./custom-order-mode.component').then((file) => file.CustomOrderModeComponent),
    canActivate: [AppHomeGuard],
    data: pageData('App Home'),
  },
  // Whoever comes for the orders home begins with a restaurant, until there are orders to show.
  { path: 'recent', redirectTo: '/location' },
  { path: ':product', loadComponent: finderPage, data: pageData() },
  { path: '', pathMatch: 'full', loadComponent: finderPage, data: ORDER_ONLINE },
  { path: 'search/:query', loadComponent: finderPage, data: pageData() },
  { path: 'actions/:actions', loadComponent: finderPage, data: pageData('Order Online') },
  { path: 'action/:action', loadComponent: finderPage, data: pageData('Order Online') },
  { path: ':handoffMode/:action', loadComponent: finderPage, data: pageData() },
];
