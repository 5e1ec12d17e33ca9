import { AfterContentChecked, Component, ElementRef, inject, input, signal } from '@angular/core';
import { AbstractControl, Validators } from '@angular/forms';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

let fields = 0;

/**
 * One field of a form with its label and its errors, which show once the user has been there:
 * `<app-field label="City" [control]="city" [errors]="{ required: 'Please enter a city.' }"><input formControlName="city" /></app-field>`.
 * It tells screen readers what is required, what is wrong, and why.
 */
@Component({
  selector: 'app-field',
  host: { '(keydown.enter)': 'answer($event)', '(input)': 'enters.set(0)', '(focusout)': 'enters.set(0)' },
  template: `
    <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -- the field comes from outside -->
    <label class="field">
      @if (label()) {
        <span>{{ label() }}</span>
      }
      <ng-content />
    </label>
    <div [id]="id" [attr.role]="enters() ? 'alert' : announced() ? 'status' : null">
      @for (count of [enters()]; track count) {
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
  /** Empty where the page draws the label in another place. */
  readonly label = input.required<string>();
  readonly control = input.required<AbstractControl>();
  /** What to say about each validation error, the most important first. */
  readonly errors = input<Record<string, string>>({});
  /** What to know before one types; it stays below the field. */
  readonly help = input('');
  /** For errors that come a while after the user has left the field: a screen reader tells of them at once. */
  readonly announced = input(false);
  /** Says nothing while somebody types for the first time. */
  readonly patient = input(false);
  /** Says everything that is wrong, not the most important alone. */
  readonly saysAll = input(false);

  protected readonly id = `field-${++fields}-error`;
  /** How often Enter was pressed in vain since the last letter. Each time the errors are drawn anew, and so read aloud again. */
  protected readonly enters = signal(0);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** A control tells of its changes through no signal, so that the field looks at each check. Its input may stand in an `@if`. */
  ngAfterContentChecked(): void {
    const field = this.host.querySelector('input, select, textarea');
    if (!field) return;
    const isRequired = this.control().hasValidator(Validators.required);
    set(field, 'placeholder', field.getAttribute('placeholder') ?? ' ');
    set(field, 'aria-required', String(isRequired));
    set(field, 'aria-invalid', String(this.tells() && this.control().invalid));
    set(field, 'aria-describedby', this.id);
  }

  /** Whoever presses Enter in a field that is wrong stays in it, so that no screen reader would tell why nothing happens. */
  protected answer({ target }: Event): void {
    const control = this.control();
    if (control.valid || !(target instanceof HTMLInputElement)) return;
    control.markAsDirty();
    control.markAsTouched();
    this.enters.update((count) => count + 1);
  }

  protected texts(): string[] {
    const broken = Object.entries(this.errors()).filter(([rule]) => this.tells() && this.control().hasError(rule));
    return broken.slice(0, this.saysAll() ? undefined : 1).map(([, text]) => text);
  }

  private tells(): boolean {
    const { dirty, touched } = this.control();
    return dirty && (touched || !this.patient());
  }
}

function set(field: Element, name: string, value: string): void {
  if (field.getAttribute(name) !== value) field.setAttribute(name, value);
}
