import { Component } from '@angular/core';
import { PricePipe } from '../util/price.pipe';
import { ConfirmDeliveryBase } from './confirm-delivery.base';

/** The dialog about a delivery, in a plain design for all brands. */
@Component({
  selector: 'app-confirm-delivery',
  templateUrl: './core-confirm-delivery.component.html',
  imports: [PricePipe],
})
export class CoreConfirmDeliveryComponent extends ConfirmDeliveryBase {}
