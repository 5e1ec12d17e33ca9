import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { Restaurant } from '../../../core/models/restaurant.model';
import { ProductForm } from '../../../core/product/product-form';
import { FieldComponent } from '../../shared/field.component';

const MOST = 250;

/** Special instructions for the kitchen. They are added to the basket's line with the rest of the form. */
@Component({
  selector: 'app-special-instructions',
  template: `
    <h2 class="h6">
      Special Instructions
      <span class="p3 soft">(Max {{ most() }} Characters)</span>
    </h2>
    <app-field label="" [control]="form().productFormGroup.controls.specialinstructions">
      <textarea
        id="specialInput"
        rows="1"
        aria-label="Special Instructions"
        placeholder="Enter Special Instructions"
        [attr.maxlength]="most()"
        [formControl]="form().productFormGroup.controls.specialinstructions"
      ></textarea>
    </app-field>
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      margin-bottom: var(--space-2);
    }
    span {
      font-family: var(--font-text);
      font-weight: 400;
    }
    textarea {
      height: auto;
      min-height: 3.5rem;
      field-sizing: content;
    }
  `,
  imports: [FieldComponent, ReactiveFormsModule],
})
export class SpecialInstructionsComponent {
  readonly form = input.required<ProductForm>();
  readonly location = input.required<Restaurant>();
  protected readonly most = computed(() => this.location().specialinstructionsmaxlength ?? MOST);
}
