import { Component, computed, DestroyRef, DOCUMENT, ElementRef, inject, input, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AutofillDirective } from './autofill.directive';
import { FieldComponent } from './field.component';

/**
 * A password field with a button that shows the password:
 * `<app-password-field label="Password" [control]="…" [errors]="…" />`.
 * The content becomes a part of the label. The field is cleared when the guest leaves its page, because the page may
 * stay in memory for the next guest.
 */
@Component({
  selector: 'app-password-field',
  host: { class: 'field-row' },
  template: `
    <app-field [label]="label()" [control]="control()" [errors]="errors()" [help]="help()">
      <input
        appAutofill
        [type]="isShown() ? 'text' : 'password'"
        [formControl]="control()"
        [autocomplete]="autocomplete()"
      />
      <ng-content />
    </app-field>
    <button
      type="button"
      class="icon-btn"
      [attr.aria-label]="eyeLabel()"
      [attr.aria-pressed]="isShown()"
      (click)="toggle()"
    >
      <svg [type]="isShown() ? 'eye-off-32' : 'eye-32'"></svg>
    </button>
  `,
  imports: [AutofillDirective, FieldComponent, ReactiveFormsModule, SvgIconComponent],
  styles: `
    :host {
      display: block;
    }
    .icon-btn > svg {
      width: 1.5rem;
      height: 1.5rem;
    }
  `,
})
export class PasswordFieldComponent {
  readonly label = input('Password');
  readonly control = input.required<FormControl<string | null>>();
  readonly errors = input<Record<string, string>>({});
  readonly help = input('');
  /** "new-password" if the guest sets a new password. */
  readonly autocomplete = input<'current-password' | 'new-password'>('current-password');

  protected readonly isShown = signal(false);
  protected readonly eyeLabel = computed(() => `Show ${this.label().toLowerCase()}`);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const page = inject(DOCUMENT);
    const leave = ({ target }: Event) => (target as Node).contains(host) && this.clear();
    // This event doesn't bubble, so listen in the capture phase.
    page.addEventListener('ionViewDidLeave', leave, true);
    inject(DestroyRef).onDestroy(() => page.removeEventListener('ionViewDidLeave', leave, true));
  }

  toggle(): void {
    this.isShown.update((shown) => !shown);
  }

  private clear(): void {
    this.control().reset('');
    this.isShown.set(false);
  }
}
