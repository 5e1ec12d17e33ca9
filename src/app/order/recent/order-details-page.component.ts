import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { OrderDetailsBase } from '../../../core/orders/order-details.base';
import { FailedLoadComponent } from '../../shared/failed-load.component';
import { PullDownComponent } from '../../shared/pull-down.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { BrandOrders } from '../custom-order.service';
import { CustomRecentOrderCardComponent } from './custom-recent-order-card.component';

/** A page for one order, with its own URL. */
@Component({
  selector: 'app-order-details-page',
  templateUrl: './order-details-page.component.html',
  styleUrl: './order-details-page.component.css',
  imports: [
    CustomFooterComponent,
    CustomRecentOrderCardComponent,
    FailedLoadComponent,
    IonContent,
    PullDownComponent,
    RouterLink,
  ],
  providers: [BrandOrders],
})
export class OrderDetailsPageComponent extends OrderDetailsBase {}
