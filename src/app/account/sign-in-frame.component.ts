import { ChangeDetectionStrategy, Component, ViewEncapsulation, input } from '@angular/core';

/** The frame of the sign-in pages: a picture, and the form with its heading and first sentence as content. */
@Component({
  selector: 'app-sign-in-frame',
  host: { class: 'door', '[class.door--stars]': 'isForSignUp()' },
  template: `
    <div class="tile torn" [class]="isForSignUp() ? 'tile--crinkle' : 'tile--gingham'">
      <img [src]="isForSignUp() ? stars : burger" alt="" />
    </div>
    <div class="form"><ng-content /></div>
  `,
  styleUrl: './sign-in-frame.component.css',
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SignInFrameComponent {
  /** Whether to show a picture of the loyalty program instead of food. */
  readonly isForSignUp = input(false);

  protected readonly burger = 'assets/images/food/crispy-chicken.webp';
  protected readonly stars = 'assets/images/onboard/v2_bexwood_onboarding_page_3.png';
}
