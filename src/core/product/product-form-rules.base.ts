import { ValueChangeEvent } from '@angular/forms';
import { Subscription } from 'rxjs';
import { settle } from './option-change';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';
import { ProductFormStructure } from './product-form-structure.base';

/** Second layer of `ProductForm`: what a change of one option means for the others, and copies to try changes on. */
export abstract class ProductFormRules extends ProductFormStructure {
  private subs = new Subscription();

  /**
   * A copy that is held to the same rules and touches nothing of the form. It needs no release: its subscriptions hang on
   * itself alone.
   */
  copyFormControl<T extends ModifierFormGroup | OptionFormGroup>(control: T): T {
    const copy = control.copy() as T;
    for (const option of optionsAt(copy)) this.watch(option);
    return copy;
  }

  /**
   * Gives one control all choices of another, as they are: a copy's to its source on Save, the source's to its copy on Cancel.
   * Set one by one, they would run into the rules on the way: two halves can't follow a whole.
   */
  applyChoices(from: ModifierFormGroup | OptionFormGroup, to: ModifierFormGroup | OptionFormGroup): void {
    to.patchValue(from.value as object, { emitEvent: false, onlySelf: true });
    for (const option of optionsAt(to)) if (option !== to) option.accept(option.value);
    to.markAsDirty();
    to.updateValueAndValidity();
    if (to instanceof ModifierFormGroup) this.changed();
  }

  /** Releases the form: later changes run no rules. */
  killSubs(): void {
    this.subs.unsubscribe();
    this.subs = new Subscription();
  }

  protected override applyRules(groups: ModifierFormGroup[]): void {
    for (const option of groups.flatMap(optionsAt)) this.subs.add(this.watch(option));
  }

  /** For the brand: something was chosen, taken off or counted. */
  protected changed(): void {}

  /** Settles the option's whole group. A copy that stands alone has only itself. */
  private optionChange(option: OptionFormGroup): void {
    const options = option.group?.controls.options.controls ?? [option];
    const limits = option.group?.value ?? { ...option.value, metadata: [] };
    const choices = options.map(({ value: { selected, quantity } }) => ({ selected, quantity }));
    const settled = settle(limits, choices, options.indexOf(option), option.accepted);
    options.forEach((other, place) => other.accept(settled[place]));
    option.markAsDirty();
    this.changed();
  }

  /** `events` come before `valueChanges`: whoever listens there hears of the settled group. */
  private watch(option: OptionFormGroup): Subscription {
    return option.events.subscribe((event) => {
      if (event instanceof ValueChangeEvent) this.optionChange(option);
    });
  }
}

/** The options at and below a control. */
function optionsAt(control: ModifierFormGroup | OptionFormGroup): OptionFormGroup[] {
  if (control instanceof ModifierFormGroup) return control.controls.options.controls.flatMap(optionsAt);
  return [control, ...control.controls.modifiers.controls.flatMap(optionsAt)];
}
