import { NgModule } from '@angular/core';
import { Routes } from '@angular/router';
import { childRoutes } from '../child-routes';
import { Environment } from '../settings/environment';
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
