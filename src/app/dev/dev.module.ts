import { NgModule } from '@angular/core';
import { Routes } from '@angular/router';
import { Environment } from '../settings/environment';
import { childRoutes } from '../shared/child-routes';
import { DevUiToolkitComponent } from './dev-ui-toolkit.component';
import { NonProductionGuard } from './non-production.guard';

const routes: Routes = ['', 'toolkit'].map((path) => ({
  path,
  pathMatch: 'full',
  component: DevUiToolkitComponent,
  canActivate: [NonProductionGuard],
  title: `UI Toolkit  | ${Environment.vendorName}`,
}));

@NgModule({ providers: [childRoutes(routes)] })
export class DevModule {}
