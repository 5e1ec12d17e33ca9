import { Component } from '@angular/core';
import { FormErrorBase } from './form-error.base';
import { SvgIconComponent } from './svg-icon.component';

/**
 * `<app-form-error [control]="name">Please fill in your name.</app-form-error>`, shown if a changed or submitted field
 * has the error `key`, by default "required".
 */
@Component({
  selector: 'app-form-error',
  template: `
    @if (isShown()) {
      <div class="help help--error {{ style() }}"><svg type="alert-16"></svg><ng-content /></div>
    }
  `,
  imports: [SvgIconComponent],
})
export class FormErrorComponent extends FormErrorBase {}
