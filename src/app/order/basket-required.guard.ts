import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { PendingOfferService, offerInAddress } from './pending-offer.service';

/** Opens the bag only if there is a basket and a restaurant. Keeps the offer of a link until then. */
@Injectable({ providedIn: 'root' })
export class BasketRequiredGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  private readonly pendingOffer = inject(PendingOfferService);

  canActivate(route: ActivatedRouteSnapshot): boolean {
    const { basket, selectedLocation } = this.state();
    if (basket && selectedLocation) return true;
    const offer = offerInAddress(route);
    if (offer) this.pendingOffer.begin(offer);
    return sendElsewhere(this.router, ['/']);
  }
}
