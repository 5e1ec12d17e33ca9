import { NgModule } from '@angular/core';
import { Routes } from '@angular/router';
import { onDemand } from '../../core/util/on-demand';
import { childRoutes } from '../shared/child-routes';

const callbackPage = {
  loadComponent: () =>
    onDemand(() => import('./custom-default-callback.component')).then((file) => file.CustomDefaultCallbackComponent),
};

const routes: Routes = [
  { path: '', pathMatch: 'full', ...callbackPage },
  { path: 'callback', ...callbackPage },
];

/** Where people land who come back from an outside sign-in, under "/oauth". */
@NgModule({ providers: [childRoutes(routes)] })
export class CustomOauthModule {}
