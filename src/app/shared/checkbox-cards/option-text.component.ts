import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** The text of an option card: its name, the projected content, then the small print. */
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
