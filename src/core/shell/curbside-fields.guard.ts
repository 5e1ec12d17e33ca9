import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { isMissingDetail } from '../models/curbside-field';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Asks where to bring the food before the guest can pay: to which car, or to which address. */
@Injectable({ providedIn: 'root' })
export class CurbsideFieldsGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket } = this.state();
    // If the basket was moved to a restaurant that only delivers, it became a delivery without an address.
    const lacksAddress = basket?.isDelivery() && !basket.deliveryaddress;
    if (lacksAddress) return sendElsewhere(this.router, ['/order/actions/delivery']);
    const lacksDetail = basket?.isCurbside() && basket.customfields?.some(isMissingDetail);
    return !lacksDetail || sendElsewhere(this.router, ['/order', 'my-bag']);
  }
}
