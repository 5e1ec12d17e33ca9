import { Component } from '@angular/core';
import { OrderDetailsBase } from './order-details.base';

/** Empty placeholder, shown if the brand passes no dialog of its own. */
@Component({ selector: 'app-order-details', template: '' })
export class CoreOrderDetailsComponent extends OrderDetailsBase {}
