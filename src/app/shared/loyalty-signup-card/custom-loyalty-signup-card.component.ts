import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { User } from '../../../core/models/user.model';
import { SocialButtonsComponent } from '../social-buttons.component';

/** Invites a guest who orders to join the rewards program. Members don't see it. */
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
  /** Takes little room, and leaves the solid red button to the page. */
  readonly flat = input(false, { transform: booleanAttribute });
}
