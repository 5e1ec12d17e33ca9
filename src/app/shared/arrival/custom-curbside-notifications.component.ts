import { Component, input } from '@angular/core';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';

/** Lets the guest share where she is, so that the food is ready when she comes. */
@Component({ selector: 'app-custom-curbside-notifications', template: '' })
export class CustomCurbsideNotificationsComponent {
  readonly orderResponse = input<Order | null>();
  readonly location = input<Restaurant | null>();
}
