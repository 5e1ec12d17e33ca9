import { Component } from '@angular/core';
import { DeliveryAddressCardBase } from '../../core/locations/delivery-address-card.base';

/** A saved address on the finder's delivery tab. */
@Component({
  selector: 'app-custom-delivery-address-card',
  templateUrl: './custom-delivery-address-card.component.html',
  styleUrl: './custom-delivery-address-card.component.css',
})
export class CustomDeliveryAddressCardComponent extends DeliveryAddressCardBase {}
