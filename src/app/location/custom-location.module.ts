import { NgModule } from '@angular/core';
import { CanDeactivateFn, Routes } from '@angular/router';
import type { MenuPageBase } from '../../core/menu/menu-page.base';
import { BagMoveService } from '../../core/restaurant-choice/bag-move.service';
import { childRoutes } from '../shared/child-routes';
import { pageData } from '../shared/page-data';
import { finderPage } from './finder-page';
import { CustomBagMoveService } from './menu/custom-bag-move.service';

const menuPage = () =>
  import('./menu/custom-menu-card-grid-layout.component').then((file) => file.CustomMenuCardGridLayoutComponent);
const showCategoryEarly: CanDeactivateFn<MenuPageBase> = (page, from, at, next) => page.showCategoryEarly(next);

const productPage = () =>
  import('./product/custom-location-product.component').then((file) => file.CustomLocationProductComponent);

const selectItemPage = () =>
  import('./select-item/custom-select-item-menu-card-grid-layout.component').then(
    (file) => file.CustomSelectItemMenuCardGridLayoutComponent,
  );

/** The router uses the first matching route. */
export const CustomLocationRoutes: Routes = [
  { path: '', pathMatch: 'full', loadComponent: finderPage, data: pageData() },
  { path: 'find-a-location', loadComponent: finderPage, data: pageData() },
  { path: 'find-a-location/:query', loadComponent: finderPage, data: pageData() },
  {
    path: ':slug/menu/select-item/:offerId',
    loadComponent: selectItemPage,
    data: { ...pageData('Select Item', 'noindex, nofollow'), key: 'offers_select_item' },
  },
  { path: ':slug/menu/:category/:product', loadComponent: productPage, data: { fresh: true } },
  { path: ':slug/menu/:category/:product/:basketProductId', loadComponent: productPage, data: { fresh: true } },
  {
    path: ':slug/menu/:category',
    loadComponent: menuPage,
    canDeactivate: [showCategoryEarly],
    data: { key: 'menu', onePageFor: 'slug' },
  },
  { path: ':slug/menu', loadComponent: menuPage, data: { key: 'menu_all' } },
];

/** The pages of restaurants and menus, under "/location". */
@NgModule({
  providers: [childRoutes(CustomLocationRoutes), { provide: BagMoveService, useExisting: CustomBagMoveService }],
})
export class CustomLocationModule {}
