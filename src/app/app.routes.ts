import { Routes } from '@angular/router';
import { CurrentStateGuard } from '../core/shell/current-state.guard';
import { GlobalMenuGuard } from '../core/shell/global-menu.guard';
import { LegacyProductRouteGuard } from '../core/shell/legacy-product-route.guard';
import { OnboardingGuard } from '../core/shell/onboarding.guard';
import { finderPage } from './location/finder-page';
import { ORDER_ONLINE } from './shared/page-data';

/** Where an order can begin without a word of its own in the address. */
const start = { loadComponent: finderPage, data: ORDER_ONLINE };

/** The finder opens without waiting; what shows the bag or the member's own does not. */
const canActivate = [CurrentStateGuard];

/** The router takes the first row that uses up the whole address: the order counts, here and in the features' tables. */
export const AppRoutes: Routes = [
  { path: '', pathMatch: 'full', ...start, canActivate: [OnboardingGuard] },
  {
    path: 'order',
    canActivate,
    loadChildren: () => import('./order/custom-order.module').then((feature) => feature.CustomOrderModule),
  },
  {
    path: 'location',
    canActivate,
    loadChildren: () => import('./location/custom-location.module').then((feature) => feature.CustomLocationModule),
  },
  {
    path: 'account',
    canActivate,
    loadChildren: () => import('./account/custom-account.module').then((feature) => feature.CustomAccountModule),
  },
  {
    path: 'rewards',
    canActivate,
    loadChildren: () => import('./loyalty/custom-loyalty.module').then((feature) => feature.CustomLoyaltyModule),
  },
  {
    path: 'oauth',
    canActivate,
    loadChildren: () => import('./oauth/custom-oauth.module').then((feature) => feature.CustomOauthModule),
  },
  { path: 'menu', pathMatch: 'full', ...start, canActivate: [GlobalMenuGuard] },
  { path: 'menu/:category/:product', ...start, canActivate: [LegacyProductRouteGuard] },
  { path: 'dev', loadChildren: () => import('./dev/dev.module').then((feature) => feature.DevModule) },
  // Its pages have addresses of their own at the top level, so it takes what no row above wanted.
  {
    path: '',
    loadChildren: () => import('./global/custom-global.module').then((feature) => feature.CustomGlobalModule),
  },
  { path: '**', redirectTo: 'not-found' },
];
