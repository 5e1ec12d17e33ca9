import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { pageData } from '../page-data';
import { finderPage } from './finder-page';

/** The router takes the first row that uses up the whole address. */
export const CustomLocationRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: finderPage, data: pageData() },
  { path: 'find-a-location', loadComponent: finderPage, data: pageData() },
  { path: 'find-a-location/:query', loadComponent: finderPage, data: pageData() },
];

/** The restaurants and what they sell, under "/location". */
@NgModule({ imports: [RouterModule.forChild(CustomLocationRoutes)] })
export class CustomLocationModule {}
