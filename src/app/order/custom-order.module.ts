import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomOrderRoutes } from './custom-order.routes';

/** Bag, checkout and what follows an order, under "/order". */
@NgModule({ imports: [RouterModule.forChild(CustomOrderRoutes)] })
export class CustomOrderModule {}
