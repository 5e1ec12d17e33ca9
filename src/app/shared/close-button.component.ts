import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** The corner button of a dialog: `<app-close-button (click)="close()" />`. */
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
  /** The id of a text that screen readers read with the button, which is focused when the dialog opens. */
  readonly describedBy = input<string>();
}
