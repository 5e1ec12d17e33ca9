import { inject } from '@angular/core';
import { askGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';

/** Returns a function that asks the member before a code for the till is created, because it soon expires. */
export function redeemConfirmation(): () => Promise<boolean> {
  const actions = inject(AppStateActions);
  const text = texts('CheckInStore.RedemptionAlertModal');
  const label = texts('Common.Labels');
  return () =>
    askGuest(actions, {
      title: 'Alert',
      text: text('AlertDesc'),
      button: text('AlertAcceptCta'),
      closeButton: label('Cancel'),
      ionAlert: false,
    });
}
