import { AbstractControl, FormArray, FormControl, FormGroup } from '@angular/forms';
import { Observable } from 'rxjs';
import { BaseModel } from '../models/base.model';
import { GuestFields } from '../models/basket-product.model';
import { metadataValue } from '../models/menu-metadata';
import { ModifierOption, OptionGroup } from '../models/option-group.model';
import { Choice, GroupErrors, GroupLimits, isRequired, summaryOf } from './option-rules';

export type OptionFacts = GroupLimits &
  Pick<ModifierOption, 'id' | 'optiongroup_id' | 'chainoptionid' | 'name' | 'cost' | 'isdefault'> &
  Pick<ModifierOption, 'basecalories' | 'maxcalories' | 'availability' | 'metadata'>;

/** An option's value in the form. Includes its group's limits, so that a card needs no other record. */
export interface OptionFormValue extends OptionFacts, Choice {
  /** `true` if the group is full and this option isn't selected. */
  disabled: true | null;
  modifiers: ModifierFormValue[];
}

export type ModifierFacts = GroupLimits &
  Pick<OptionGroup, 'id' | 'product_id' | 'description' | 'explanationtext' | 'metadata'> & { hidden: boolean };

/** An option group's value in the form. */
export interface ModifierFormValue extends ModifierFacts {
  /** The chosen options: "Bacon", "2 x Bacon". */
  subText: string[];
  options: OptionFormValue[];
}

interface ProductFacts {
  minchoicequantity: number;
  maxchoicequantity: number | null;
}

/** The product's value in the form, with the data for the basket's line. */
export interface ProductFormValue extends ProductFacts, Choice, GuestFields {
  modifiers: ModifierFormValue[];
}

interface OptionControls {
  selected: FormControl<boolean>;
  quantity: FormControl<number>;
  disabled: FormControl<true | null>;
  modifiers: FormArray<ModifierFormGroup>;
}

type GuestControls = { [Field in keyof GuestFields]: FormControl<GuestFields[Field]> };

interface ProductControls extends GuestControls {
  selected: FormControl<boolean>;
  quantity: FormControl<number>;
  modifiers: FormArray<ModifierFormGroup>;
}

/**
 * Adds constant and computed fields to a form group's value, because a control for each would make the form slow. This
 * is a validator, because validators run before a new value is emitted.
 */
const withFacts = (facts: object, derived?: (value: never) => object) => (control: AbstractControl) => {
  Object.assign(control.value, facts, derived?.(control.value as never));
  return null;
};

const control = <T>(value: T) => new FormControl(value, { nonNullable: true }) as FormControl<T>;

/** An option. After a change of `selected` or `quantity`, the form can apply the rules of its group. */
export class OptionFormGroup extends FormGroup<OptionControls> {
  declare readonly value: OptionFormValue;
  declare readonly valueChanges: Observable<OptionFormValue>;
  /** The state after the last allowed change. A refused change restores it. */
  accepted: Choice;

  constructor(
    private readonly facts: OptionFacts,
    { selected, quantity }: Choice,
    disabled: true | null,
    modifiers: ModifierFormGroup[],
  ) {
    const controls = { selected: control(selected), quantity: control(quantity), disabled: control(disabled) };
    super({ ...controls, modifiers: new FormArray(modifiers) }, withFacts(facts));
    this.accepted = { selected, quantity };
  }

  /** The group of the option; `null` if the option was copied without its group. */
  get group(): ModifierFormGroup | null {
    return (this.parent?.parent as ModifierFormGroup | undefined) ?? null;
  }

  /** The title of a screen about the option. If it is a required group's only option, the group's name says more. */
  get title(): string {
    const group = this.group?.value;
    return group?.options.length === 1 && isRequired(group) ? group.description : this.value.name;
  }

  /** Sets an allowed state without an event, because the caller's change emits one. */
  accept({ selected, quantity }: Choice): void {
    const { value } = this;
    if (value.selected !== selected || value.quantity !== quantity) {
      this.patchValue({ selected, quantity }, { emitEvent: false, onlySelf: true });
    }
    this.accepted = { selected, quantity };
  }

  copy(): OptionFormGroup {
    const modifiers = this.controls.modifiers.controls.map((group) => group.copy());
    return new OptionFormGroup(this.facts, this.value, this.value.disabled, modifiers);
  }
}

export class ModifierFormGroup extends FormGroup<{ options: FormArray<OptionFormGroup> }> {
  declare readonly value: ModifierFormValue;
  declare readonly valueChanges: Observable<ModifierFormValue>;
  /** Why this group's choices can't be ordered. */
  customErrors: GroupErrors | null = null;

  constructor(
    private readonly facts: ModifierFacts,
    options: OptionFormGroup[],
  ) {
    const subText = ({ options }: ModifierFormValue) => ({ subText: summaryOf(options) });
    super({ options: new FormArray(options) }, withFacts(facts, subText));
  }

  get title(): string {
    return metadataValue(this.value, 'label-override-1') ?? this.value.description;
  }

  copy(): ModifierFormGroup {
    return new ModifierFormGroup(
      this.facts,
      this.controls.options.controls.map((option) => option.copy()),
    );
  }
}

/** The root of the form. */
export class ProductFormGroup extends FormGroup<ProductControls> {
  declare readonly value: ProductFormValue;
  declare readonly valueChanges: Observable<ProductFormValue>;

  constructor(
    facts: ProductFacts,
    line: Omit<ProductFormValue, keyof ProductFacts | 'modifiers'>,
    modifiers: ModifierFormGroup[],
  ) {
    const controls = {
      selected: control(line.selected),
      quantity: control(line.quantity),
      recipient: control(line.recipient),
      specialinstructions: control(line.specialinstructions),
    };
    super({ ...controls, modifiers: new FormArray(modifiers) }, withFacts(facts));
  }
}

export type ProductFormNode = ProductFormGroup | ModifierFormGroup | OptionFormGroup;

export class CostAndCalories extends BaseModel {
  cost = 0;
  baseCalories = 0;
  maxCalories = 0;

  constructor(data?: Partial<CostAndCalories>) {
    super();
    this.initialize(data);
  }
}
