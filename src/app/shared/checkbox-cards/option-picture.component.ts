import { Component, input } from '@angular/core';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';

/** The picture of an option, or the leaf icon if there is none. */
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
