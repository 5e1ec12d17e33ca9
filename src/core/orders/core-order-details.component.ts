import { Component } from '@angular/core';
import { OrderDetailsBase } from './order-details.base';

/** For brands without details of their own. */
@Component({ selector: 'app-order-details', template: '' })
export class CoreOrderDetailsComponent extends OrderDetailsBase {}
