import { Component, ViewEncapsulation, input } from '@angular/core';
import { SvgIconComponent } from './svg-icon.component';

/** The default content of a popover. */
@Component({
  selector: 'popover',
  template: `
    <p class="toast" role="status">
      <span><svg [type]="icon()"></svg></span>
      <span
        >{{ title() }}<br /><span class="p3">{{ message() }}</span></span
      >
    </p>
  `,
  styleUrl: './popover.component.css',
  encapsulation: ViewEncapsulation.None,
  imports: [SvgIconComponent],
})
export class PopoverComponent {
  readonly title = input('');
  readonly message = input('');
  readonly icon = input('gift');
}
