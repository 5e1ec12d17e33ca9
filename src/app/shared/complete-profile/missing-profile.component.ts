import { Component, computed, inject, input, output } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { MemberSession } from '../../../core/api/member-session.service';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { formCheck } from '../../../core/shell/form-check';
import { Saving } from '../../../core/shell/saving';
import { SendsDirective } from '../../../core/shell/sends.directive';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { DigitsDirective } from '../../../core/util/digits.directive';
import { FieldComponent } from '../field.component';
import { TermsCheckComponent } from '../terms-check.component';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { profileUpdate } from './profile-update';

/** Asks a member for missing data of the profile, and to accept the terms. */
@Component({
  selector: 'app-missing-profile',
  templateUrl: './missing-profile.component.html',
  styles: ':host { display: contents; }',
  imports: [
    BusyDirective,
    DigitsDirective,
    FieldComponent,
    ReactiveFormsModule,
    SendsDirective,
    TermsCheckComponent,
    TranslatePipe,
  ],
})
export class MissingProfileComponent {
  readonly mode = input.required<Modes>();
  readonly saving = input.required<Saving>();
  readonly completed = output();

  private readonly actions = inject(AppStateActions);
  private readonly session = inject(MemberSession);
  private readonly state = inject(AppStateSelectors).now;
  private readonly forms = inject(NonNullableFormBuilder);
  private readonly formIsValid = formCheck();
  private readonly text = texts('Confirmation_Signup');

  readonly cpForm = computed(() => this.constructForm(this.mode()));
  protected readonly asksZip = computed(() => this.mode() === Modes.ZIPCODE);
  protected readonly asksPhone = computed(() => this.mode() !== Modes.TERMS);
  protected readonly phoneErrors = {
    required: this.text('phone_required'),
    minlength: this.text('phone_maxlen'),
    maxlength: this.text('phone_minlen'),
  };

  async submitForm(): Promise<void> {
    if (this.formIsValid(this.cpForm())) await this.saving().run(() => this.complete());
  }

  private async complete(): Promise<void> {
    try {
      // `value` doesn't contain the disabled fields.
      const profile = profileUpdate(this.cpForm().value, this.state());
      await this.session.whileSignedIn(() => this.actions.updateUser(profile));
      this.completed.emit();
    } catch (failure) {
      void tellGuest(this.actions, { title: 'Account update failed', failure, button: 'OK' });
    }
  }

  private constructForm(mode: Modes) {
    const form = this.forms.group({
      zipcode: ['', Validators.pattern(/^\d{5}$/)],
      contactdetails: ['', [Validators.required, Validators.minLength(14), Validators.maxLength(14)]],
      terms_and_conditions: [false, Validators.requiredTrue],
    });
    if (mode !== Modes.ZIPCODE) form.controls.zipcode.disable();
    if (mode === Modes.TERMS) form.controls.contactdetails.disable();
    return form;
  }
}
