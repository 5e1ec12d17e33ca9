import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What an option card says: the name first, then what goes inside, then the rest in small letters. */
@Component({
  selector: 'app-option-text',
  host: { class: 'text' },
  template: `
    <span class="h6">{{ label() }}</span>
    <ng-content />
    @if (sublabel()) {
      <span class="p3 soft">{{ sublabel() }}</span>
    }
    @if (description()) {
      <span class="p3 soft">{{ description() }}, subject to change</span>
    }
  `,
  styles: 'span { display: block; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OptionTextComponent {
  readonly label = input<string | null>();
  readonly sublabel = input<string | null>();
  readonly description = input<string | null>();
}
