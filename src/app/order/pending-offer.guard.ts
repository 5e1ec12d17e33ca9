import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { PendingOfferService } from './pending-offer.service';

/** Sends a member with a pending offer to the bag first, because the bag applies the offer. */
export const pendingOfferGuard: CanActivateFn = () => {
  const { authentication, basket } = inject(AppStateSelectors).now();
  const isDue = !!authentication && !!basket && !!inject(PendingOfferService).offerToApply();
  return !isDue || sendElsewhere(inject(Router), ['/order/my-bag']);
};
