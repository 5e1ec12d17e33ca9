import { CurrencyPipe } from '@angular/common';
import { Component } from '@angular/core';
import { ConfirmDeliveryBase } from './confirm-delivery.base';

/** The question in the plain look that every brand has. */
@Component({
  selector: 'app-confirm-delivery',
  templateUrl: './core-confirm-delivery.component.html',
  imports: [CurrencyPipe],
})
export class CoreConfirmDeliveryComponent extends ConfirmDeliveryBase {}
