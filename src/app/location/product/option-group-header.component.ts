/*
 * Shows one line of guidance for a group: the text from `limitNote` if there is one, or else the
 * form's label about how many can be selected. Both use the same paragraph with the role `status`,
 * so screen readers can announce the change while the focus stays on the options.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { limitNote } from '../../../core/product/limit-note';
import { ProductForm } from '../../../core/product/product-form';
import { ModifierFormGroup } from '../../../core/product/product-form-groups';

/** The header of a group: its name, and how many options to choose or why it accepts no more. */
@Component({
  selector: 'app-option-group-header',
  template: `@let group = this.group();
    @if (showsName()) {
      <h2 class="h5">{{ group.value.description }}</h2>
    }
    <p
      class="p3 soft"
      role="status"
      [textContent]="note(group.value) || productForm().howManyCanBeSelectedLabel(group)"
    ></p>
    @if (productForm().isRequired(group)) {
      <span class="tag tag--required">{{ 'Common.Labels.Required' | translate }}</span>
    }`,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-2);
      text-align: start;
    }
    :host(.nameless) {
      justify-content: center; /* below the modal's title */
    }
  `,
  host: { '[class.nameless]': '!showsName()' },
  imports: [TranslatePipe],
})
export class OptionGroupHeaderComponent {
  readonly productForm = input.required<ProductForm>();
  readonly group = input.required<ModifierFormGroup>();
  /**
   * Set to false where a title already names the group. The header then centres its content.
   */
  readonly showsName = input(true);
  /**
   * Makes the imported function available to the template.
   */
  protected readonly note = limitNote;
}
