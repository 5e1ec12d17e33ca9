import { Routes } from '@angular/router';
import { AuthenticatedGuard } from '../../core/shell/authenticated.guard';
import { CurbsideFieldsGuard } from '../../core/shell/curbside-fields.guard';
import { visitEndGuard } from '../../core/shell/visit-end.guard';
import { finderPage } from '../location/finder-page';
import { ORDER_ONLINE, pageData } from '../shared/page-data';
import { AppHomeGuard } from './app-home.guard';
import { BasketRequiredGuard } from './basket-required.guard';
import { pendingOfferGuard } from './pending-offer.guard';

const bagPage = {
  loadComponent: () => import('./bag/custom-bag.component').then((file) => file.CustomBagComponent),
  canActivate: [BasketRequiredGuard],
  data: pageData('Your Bag'),
};

/** The page with past orders. The space at the end of the title is intended. */
const ordersHome = {
  loadComponent: () => import('./recent/custom-recent.component').then((file) => file.CustomRecentComponent),
  data: pageData('My Orders '),
};

/** The router uses the first matching route, so named pages are before ":product". */
export const CustomOrderRoutes: Routes = [
  { path: 'my-bag', ...bagPage },
  { path: 'my-bag/:offerId', ...bagPage },
  {
    path: 'app-home',
    loadComponent: () => import('./custom-order-mode.component').then((file) => file.CustomOrderModeComponent),
    canActivate: [AppHomeGuard],
    data: pageData('App Home'),
  },
  {
    path: 'checkout',
    loadChildren: () => import('./checkout/custom-checkout.module').then((file) => file.CustomCheckoutModule),
    canActivate: [pendingOfferGuard, CurbsideFieldsGuard],
    data: pageData('Checkout'),
  },
  {
    path: 'confirmation',
    loadComponent: () =>
      import('./confirmation/custom-confirmation-page.component').then((file) => file.CustomConfirmationPageComponent),
    canDeactivate: [visitEndGuard],
    data: pageData('Order Confirmation'),
  },
  { path: 'recent', ...ordersHome },
  {
    path: 'dashboard',
    ...ordersHome,
    canActivate: [AuthenticatedGuard],
    data: { ...ordersHome.data, isDashboard: true },
  },
  {
    path: 'recent/order-details/:id',
    loadComponent: () => import('./recent/order-details-page.component').then((file) => file.OrderDetailsPageComponent),
    data: pageData('Order Details'),
  },
  {
    path: 'arrival/:id',
    loadComponent: () =>
      import('./arrival/custom-curbside-arrival-confirmation.component').then(
        (file) => file.CustomCurbsideArrivalConfirmationComponent,
      ),
    data: pageData('Curbside Arrival'),
  },
  { path: ':product', loadComponent: finderPage, data: pageData() },
  { path: '', pathMatch: 'full', loadComponent: finderPage, data: ORDER_ONLINE },
  { path: 'search/:query', loadComponent: finderPage, data: pageData() },
  { path: 'actions/:actions', loadComponent: finderPage, data: pageData('Order Online') },
  { path: 'action/:action', loadComponent: finderPage, data: pageData('Order Online') },
  { path: ':handoffMode/:action', loadComponent: finderPage, data: pageData() },
  { path: 'recent/:mode/:action', ...ordersHome, canActivate: [AuthenticatedGuard], data: pageData('Perkwell ') },
];
