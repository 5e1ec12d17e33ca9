import { Component, computed, DestroyRef, DOCUMENT, ElementRef, inject, input, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AutofillDirective } from './autofill.directive';
import { FieldComponent } from './field.component';

/**
 * A field for a password, which an eye shows: `<app-password-field label="Password" [control]="…" [errors]="…" />`. What stands
 * inside joins the label. The field empties itself when its page is left: the page lives on, and the next person may come back.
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
  /** "new-password" where one is chosen. */
  readonly autocomplete = input<'current-password' | 'new-password'>('current-password');

  protected readonly isShown = signal(false);
  protected readonly eyeLabel = computed(() => `Show ${this.label().toLowerCase()}`);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const page = inject(DOCUMENT);
    const leave = ({ target }: Event) => (target as Node).contains(host) && this.empty();
    // The page tells only itself that it is left, so that the event must be caught on its way down.
    page.addEventListener('ionViewDidLeave', leave, true);
    inject(DestroyRef).onDestroy(() => page.removeEventListener('ionViewDidLeave', leave, true));
  }

  toggle(): void {
    this.isShown.update((shown) => !shown);
  }

  private empty(): void {
    this.control().reset('');
    this.isShown.set(false);
  }
}
