import { NgModule } from '@angular/core';
import { TipService } from '../../core/bag/tip.service';
import { childRoutes } from '../shared/child-routes';
import { CustomTipService } from './bag/custom-tip.service';
import { CustomOrderRoutes } from './custom-order.routes';
import { BrandOrders } from './custom-order.service';

/** The pages under "/order", such as the bag, the checkout and placed orders. */
@NgModule({
  providers: [childRoutes(CustomOrderRoutes), { provide: TipService, useExisting: CustomTipService }, BrandOrders],
})
export class CustomOrderModule {}
