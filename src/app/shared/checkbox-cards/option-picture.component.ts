import { Component, input } from '@angular/core';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';

/** The picture on an option card. An option without one has the leaf. */
@Component({
  selector: 'app-option-picture',
  host: { class: 'tile' },
  template: `@if (image(); as address) {
      <img [src]="address" alt="" />
    } @else {
      <svg type="leaf"></svg>
    }`,
  imports: [SvgIconComponent],
})
export class OptionPictureComponent {
  readonly image = input.required<string | null>();
}
