import { ChangeDetectionStrategy, Component, ViewEncapsulation, input } from '@angular/core';

/** The frame of the pages by which one comes in: a picture, and the form put inside, with heading and first sentence. */
@Component({
  selector: 'app-door',
  host: { class: 'door', '[class.door--stars]': 'isForNewcomers()' },
  template: `
    <div class="tile torn" [class]="isForNewcomers() ? 'tile--crinkle' : 'tile--gingham'">
      <img [src]="isForNewcomers() ? stars : burger" alt="" />
    </div>
    <div class="form"><ng-content /></div>
  `,
  styleUrl: './door.component.css',
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoorComponent {
  /** They see what the program is about, all others what they are hungry for. */
  readonly isForNewcomers = input(false);

  protected readonly burger = 'assets/images/food/crispy-chicken.webp';
  protected readonly stars = 'assets/images/onboard/v2_bexwood_onboarding_page_3.png';
}
