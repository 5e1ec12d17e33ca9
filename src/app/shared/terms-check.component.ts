import { Component, input } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { CompanyPages } from '../settings/company-pages';

let checks = 0;

/**
 * The checkbox to accept the terms. The content begins its label:
 * `<app-terms-check [control]="terms">By creating an account</app-terms-check>`.
 */
@Component({
  selector: 'app-terms-check',
  template: `
    @let isMissing = control().dirty && control().invalid;
    <label class="check check--text">
      <input
        type="checkbox"
        aria-label="Agree to Perkwell Terms and Conditions"
        aria-required="true"
        [attr.aria-describedby]="errorId"
        [attr.aria-invalid]="isMissing"
        [formControl]="control()"
      />
      <span>
        <ng-content />, you agree to the
        <a class="link" [href]="pages.rewardsTerms" target="_blank" rel="noopener noreferrer"
          >{{ program() }} Terms and Conditions</a
        >. You also agree to our standard
        <a class="link" [href]="pages.terms" target="_blank" rel="noopener noreferrer">Terms and Conditions</a>
        and we will process your data in accordance with our
        <a class="link" [href]="pages.privacy" target="_blank" rel="noopener noreferrer">Privacy Policy</a>.
      </span>
    </label>
    <div [id]="errorId">
      @if (isMissing) {
        <p class="help help--error">
          <svg type="alert-16"></svg>{{ 'Error.required_input.terms_required' | translate }}
        </p>
      }
    </div>
  `,
  styles: ':host { display: block; }',
  imports: [ReactiveFormsModule, SvgIconComponent, TranslatePipe],
})
export class TermsCheckComponent {
  readonly control = input.required<FormControl<boolean>>();
  /** The name of the loyalty program in the link to the terms. */
  readonly program = input('Perkwell');

  protected readonly errorId = `terms-${++checks}-error`;
  protected readonly pages = CompanyPages;
}
