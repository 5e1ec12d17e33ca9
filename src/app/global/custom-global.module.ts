import { NgModule } from '@angular/core';
import { Routes } from '@angular/router';
import { Environment } from '../settings/environment';
import { childRoutes } from '../shared/child-routes';
import { pageData } from '../shared/page-data';

const { vendorName } = Environment;
const locationPages = () =>
  import('./custom-location-pages.component').then((file) => file.CustomLocationPagesComponent);

const routes: Routes = [
  {
    path: 'sitemap',
    loadComponent: () => import('./sitemap.component').then((file) => file.SitemapComponent),
  },
  {
    path: 'not-found',
    loadComponent: () =>
      import('./custom-default-not-found.component').then((file) => file.CustomDefaultNotFoundComponent),
    data: { title: `Page Not Found | ${vendorName}` },
  },
  {
    path: 'locations',
    loadComponent: locationPages,
    data: {
      title: `${vendorName} Locations Near Me - Order Online | ${vendorName}`,
      metatags: {
        description: `Find and view locations. Order ${vendorName} online today!`,
        keywords: `${vendorName} near me`,
      },
    },
  },
  { path: 'locations/:state', loadComponent: locationPages, data: pageData('Order Online') },
  { path: 'locations/:state/:city', loadComponent: locationPages, data: pageData('Order Online') },
];

/** Pages at the top level of the site. */
@NgModule({ providers: [childRoutes(routes)] })
export class CustomGlobalModule {}
