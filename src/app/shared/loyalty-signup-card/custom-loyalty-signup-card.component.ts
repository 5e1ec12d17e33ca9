import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { User } from '../../../core/models/user.model';

/** Invites a guest who orders to join the rewards program. Members don't see it. */
@Component({
  selector: 'app-custom-loyalty-signup-card',
  template: '',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomLoyaltySignupCardComponent {
  readonly authentication = input<User | null>();
}
