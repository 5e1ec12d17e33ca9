import { Routes } from '@angular/router';
import { CurrentStateGuard } from '../core/shell/current-state.guard';
import { GlobalMenuGuard } from '../core/shell/global-menu.guard';
import { LegacyProductRouteGuard } from '../core/shell/legacy-product-route.guard';
import { OnboardingGuard } from '../core/shell/onboarding.guard';
import { finderPage } from './location/finder-page';
import { ORDER_ONLINE } from './shared/page-data';

/** The finder, for URLs that don't name a restaurant. */
const start = { loadComponent: finderPage, data: ORDER_ONLINE };

/** Pages that may show the bag or the member's data first wait for both. The start page opens at once. */
const canActivate = [CurrentStateGuard];

/**
 * The router uses the first route that matches the whole URL, so the order matters, also in the routes of the features.
 */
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
  // These pages have URLs at the top level, so this route comes after those with their own path.
  {
    path: '',
    loadChildren: () => import('./global/custom-global.module').then((feature) => feature.CustomGlobalModule),
  },
  { path: '**', redirectTo: 'not-found' },
];
