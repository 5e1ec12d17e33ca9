import { AfterContentChecked, Component, ElementRef, inject, input, signal } from '@angular/core';
import { AbstractControl, Validators } from '@angular/forms';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

let fields = 0;

/**
 * A form field with its label and its errors, which appear after the guest has used the field:
 * `<app-field label="City" [control]="city" [errors]="{ required: 'Please enter a city.' }"><input formControlName="city" /></app-field>`.
 * Also tells screen readers whether the field is required or invalid, and why.
 */
@Component({
  selector: 'app-field',
  host: { '(keydown.enter)': 'announce($event)', '(input)': 'enterCount.set(0)', '(focusout)': 'enterCount.set(0)' },
  template: `
    <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -- the field comes from outside -->
    <label class="field">
      @if (label()) {
        <span>{{ label() }}</span>
      }
      <ng-content />
    </label>
    <div [id]="id" [attr.role]="enterCount() ? 'alert' : announced() ? 'status' : null">
      @for (count of [enterCount()]; track count) {
        @for (text of texts(); track text) {
          <p class="help help--error"><svg type="alert-16"></svg>{{ text }}</p>
        }
      }
      @if (help()) {
        <p class="help">{{ help() }}</p>
      }
    </div>
  `,
  imports: [SvgIconComponent],
  styles: `
    :host {
      display: block;
      text-align: start;
    }
  `,
})
export class FieldComponent implements AfterContentChecked {
  /** Empty if the page shows the label elsewhere. */
  readonly label = input.required<string>();
  readonly control = input.required<AbstractControl>();
  /** The message for each validation error, the most important first. */
  readonly errors = input<Record<string, string>>({});
  /** A hint that is always shown below the field. */
  readonly help = input('');
  /** Whether screen readers announce errors as soon as they appear, not only after Enter. */
  readonly announced = input(false);
  /** Whether to show no errors while the guest types for the first time. */
  readonly hidesErrorsWhileTyping = input(false);
  /** Whether to show all errors, not only the most important one. */
  readonly showsAllErrors = input(false);

  protected readonly id = `field-${++fields}-error`;
  /** Counts Enter in an invalid field. Each time, the errors are rendered again, so that screen readers repeat them. */
  protected readonly enterCount = signal(0);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Runs at each check, because controls have no signals, and the input may be in an `@if`. */
  ngAfterContentChecked(): void {
    const field = this.host.querySelector('input, select, textarea');
    if (!field) return;
    const isRequired = this.control().hasValidator(Validators.required);
    set(field, 'placeholder', field.getAttribute('placeholder') ?? ' ');
    set(field, 'aria-required', String(isRequired));
    set(field, 'aria-invalid', String(this.showsErrors() && this.control().invalid));
    set(field, 'aria-describedby', this.id);
  }

  /** Announces the errors after Enter, because the focus stays in the field and screen readers would say nothing. */
  protected announce({ target }: Event): void {
    const control = this.control();
    if (control.valid || !(target instanceof HTMLInputElement)) return;
    control.markAsDirty();
    control.markAsTouched();
    this.enterCount.update((count) => count + 1);
  }

  protected texts(): string[] {
    const broken = Object.entries(this.errors()).filter(
      ([rule]) => this.showsErrors() && this.control().hasError(rule),
    );
    return broken.slice(0, this.showsAllErrors() ? undefined : 1).map(([, text]) => text);
  }

  private showsErrors(): boolean {
    const { dirty, touched } = this.control();
    return dirty && (touched || !this.hidesErrorsWhileTyping());
  }
}

function set(field: Element, name: string, value: string): void {
  if (field.getAttribute(name) !== value) field.setAttribute(name, value);
}
