import { NgModule } from '@angular/core';
import { childRoutes } from '../shared/child-routes';
import { CustomLoyaltyRoutes } from './custom-loyalty.routes';

/** The loyalty program's pages, under "/rewards". */
@NgModule({ providers: [childRoutes(CustomLoyaltyRoutes)] })
export class CustomLoyaltyModule {}
