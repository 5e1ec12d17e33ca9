/*
 * Fills the shared alert with fixed texts for the case of a second reward. Template, styles and
 * behaviour come from the parent class, and only the default content is replaced.
 */
import { Component, input } from '@angular/core';
import { texts } from '../../../core/i18n/texts';
import { AlertModalConfig } from '../../../core/models/alert-modal-config.model';
import { ALERT_PARTS, CustomAlertComponent } from '../../shared/custom-alert.component';

/** Tells a member who chooses a second reward that an order takes only one. */
@Component({
  selector: 'app-only-one-reward-alert',
  templateUrl: '../../shared/custom-alert.component.html',
  styleUrl: '../../shared/custom-alert.component.css',
  imports: ALERT_PARTS,
})
export class OnlyOneRewardAlertComponent extends CustomAlertComponent {
  /**
   * The default is built anew for each instance, and applies unless a parent binds `content`.
   */
  override readonly content = input(onlyOneReward());
}

function onlyOneReward(): AlertModalConfig {
  const text = texts();
  return new AlertModalConfig({
    title: text('Alert_Action.remove_reward.title'),
    description: [text('Alert_Action.remove_reward.description')],
    button: text('Common.Labels.Ok'),
    hasCloseButton: true,
  });
}
