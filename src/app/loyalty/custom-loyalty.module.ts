import { NgModule } from '@angular/core';
import { childRoutes } from '../shared/child-routes';
import { CustomLoyaltyRoutes } from './custom-loyalty.routes';

/** What members earn and what it brings them, under "/rewards". */
@NgModule({ providers: [childRoutes(CustomLoyaltyRoutes)] })
export class CustomLoyaltyModule {}
