import { Component } from '@angular/core';
import { OrderDetailsBase } from './order-details.base';

/** Empty placeholder, for brands without their own details page. */
@Component({ selector: 'app-order-details', template: '' })
export class CoreOrderDetailsComponent extends OrderDetailsBase {}
