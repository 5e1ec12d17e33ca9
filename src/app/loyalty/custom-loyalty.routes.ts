/*
 * Maps the loyalty paths to pages that are loaded on the first visit, each behind
 * `RewardsAuthGuard`. Two shared route parts, for the rewards and the receipt page, are spread
 * into several paths, which add only what differs.
 */
import { Routes } from '@angular/router';
import { pageData } from '../shared/page-data';
import { InStoreLoyaltyGuard } from './in-store-loyalty.guard';
import { RewardsAuthGuard } from './rewards-auth.guard';

/**
 * Asks search engines not to list a page or follow its links. The rewards page itself goes without
 * it.
 */
const HIDDEN = 'noindex, nofollow';

/**
 * Serves both the empty path and ":offer", with the same guard and page data.
 */
const rewardsPage = {
  loadComponent: () => import('./rewards/custom-rewards.component').then((file) => file.CustomRewardsComponent),
  canActivate: [RewardsAuthGuard],
  data: pageData('Rewards '),
};

/**
 * Has no `data`, because each path that uses it sets its own title.
 */
const receiptPage = {
  loadComponent: () =>
    import('./scan-receipt/custom-scan-receipt.component').then((file) => file.CustomScanReceiptComponent),
  canActivate: [RewardsAuthGuard],
};

/** The router uses the first matching route, so the named pages are before ":offer". */
export const CustomLoyaltyRoutes: Routes = [
  { path: '', pathMatch: 'full', ...rewardsPage },
  {
    path: 'check-in-store',
    // Needs both guards to agree, unlike the other pages, which have only the first.
    loadComponent: () => import('./check-in-store/check-in-store.component').then((file) => file.CheckInStoreComponent),
    canActivate: [RewardsAuthGuard, InStoreLoyaltyGuard],
    data: pageData('Rewards  Check in Store', HIDDEN),
  },
  {
    path: 'history',
    loadComponent: () =>
      import('./history/custom-reward-history.component').then((file) => file.CustomRewardHistoryComponent),
    canActivate: [RewardsAuthGuard],
    data: pageData('Rewards History', HIDDEN),
  },
  {
    path: 'program-details',
    loadComponent: () =>
      import('./program-details/program-details.component').then((file) => file.ProgramDetailsComponent),
    canActivate: [RewardsAuthGuard],
    data: pageData('Program Details', HIDDEN),
  },
  { path: 'submit-receipt', ...receiptPage, data: pageData('Receipt Submission', HIDDEN) },
  { path: 'submit-code', ...receiptPage, data: pageData('Add Promo Code', HIDDEN) },
  { path: ':offer', ...rewardsPage },
];
