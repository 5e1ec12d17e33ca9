import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { User } from '../../../core/models/user.model';
import { SocialButtonsComponent } from '../social-buttons.component';

/** Invites guests to join the rewards program. Hidden for members. */
@Component({
  selector: 'app-custom-loyalty-signup-card',
  host: { '[class.flat]': 'flat()' },
  templateUrl: './custom-loyalty-signup-card.component.html',
  styleUrl: './custom-loyalty-signup-card.component.css',
  imports: [Ga4EventDirective, NgTemplateOutlet, RouterLink, SocialButtonsComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomLoyaltySignupCardComponent {
  readonly authentication = input<User | null>();
  /** Whether to show a small version without a red button. */
  readonly flat = input(false, { transform: booleanAttribute });
}
