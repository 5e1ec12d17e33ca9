import { CurrencyPipe } from '@angular/common';
import { Component } from '@angular/core';
import { ConfirmDeliveryBase } from './confirm-delivery.base';

/** The dialog about a delivery, in a plain design for all brands. */
@Component({
  selector: 'app-confirm-delivery',
  templateUrl: './core-confirm-delivery.component.html',
  imports: [CurrencyPipe],
})
export class CoreConfirmDeliveryComponent extends ConfirmDeliveryBase {}
