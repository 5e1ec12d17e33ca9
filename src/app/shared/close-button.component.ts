import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** A button with a cross, for anything that can be closed: `<app-close-button (click)="close()" />`. */
@Component({
  selector: 'app-close-button',
  template: `
    <button type="button" class="icon-btn" aria-label="Close" [attr.aria-describedby]="describedBy()">
      <svg type="close-24"></svg>
    </button>
  `,
  imports: [SvgIconComponent],
  styles: ':host { display: contents }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CloseButtonComponent {
  /** The id of a text that screen readers read with the button, for dialogs that first focus the button. */
  readonly describedBy = input<string>();
}
