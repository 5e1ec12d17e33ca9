import { Component, ViewEncapsulation } from '@angular/core';
import { texts } from '../i18n/texts';

/** The white overlay with a spinner, which `BusyDirective` adds to a busy element. */
@Component({
  selector: 'default-busy',
  host: { class: 'veil', role: 'status', '[attr.aria-label]': 'loadingMessage' },
  template: `<span class="ring"></span><span class="visually-hidden">{{ loadingMessage }}</span>`,
  styleUrl: './default-busy.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class DefaultBusyComponent {
  readonly loadingMessage = texts('Common.Labels')('loading_message');
}
