import { NgModule } from '@angular/core';
import { Routes } from '@angular/router';
import { childRoutes } from '../shared/child-routes';

const callbackPage = {
  loadComponent: () =>
    import('./custom-default-callback.component').then((file) => file.CustomDefaultCallbackComponent),
};

const routes: Routes = [
  { path: '', pathMatch: 'full', ...callbackPage },
  { path: 'callback', ...callbackPage },
];

/** The pages to which sign-ins with other services return, under "/oauth". */
@NgModule({ providers: [childRoutes(routes)] })
export class CustomOauthModule {}
