import { AbstractControl, FormArray, FormControl, FormGroup } from '@angular/forms';
import { Observable } from 'rxjs';
import { BaseModel } from '../models/base.model';
import { metadataValue } from '../models/menu-metadata';
import { ModifierOption, OptionGroup } from '../models/option-group.model';
import { Choice, GroupErrors, GroupLimits, isRequired, summaryOf } from './option-rules';

export type OptionFacts = GroupLimits &
  Pick<ModifierOption, 'id' | 'optiongroup_id' | 'chainoptionid' | 'name' | 'cost' | 'isdefault'> &
  Pick<ModifierOption, 'basecalories' | 'maxcalories' | 'availability' | 'metadata'>;

/** An option as the form holds it, with the limits of its group, so that a card finds all it needs in one place. */
export interface OptionFormValue extends OptionFacts, Choice {
  /** True when the group is full and this option isn't in it. */
  disabled: true | null;
  modifiers: ModifierFormValue[];
}

export type ModifierFacts = GroupLimits &
  Pick<OptionGroup, 'id' | 'product_id' | 'description' | 'explanationtext' | 'metadata'> & { hidden: boolean };

/** An option group as the form holds it. */
export interface ModifierFormValue extends ModifierFacts {
  /** What is chosen in it: "Bacon", "2 x Bacon". */
  subText: string[];
  options: OptionFormValue[];
}

interface ProductFacts {
  minchoicequantity: number;
  maxchoicequantity: number | null;
}

/** The product as the form holds it: all that goes into the line of the bag. */
export interface ProductFormValue extends ProductFacts, Choice {
  recipient: string | null;
  specialinstructions: string | null;
  modifiers: ModifierFormValue[];
}

interface OptionControls {
  selected: FormControl<boolean>;
  quantity: FormControl<number>;
  disabled: FormControl<true | null>;
  modifiers: FormArray<ModifierFormGroup>;
}

interface ProductControls {
  selected: FormControl<boolean>;
  quantity: FormControl<number>;
  recipient: FormControl<string | null>;
  specialinstructions: FormControl<string | null>;
  modifiers: FormArray<ModifierFormGroup>;
}

/**
 * Adds to a form group's value what never changes, or follows from the rest. With a control for each of these fields a form of
 * a hundred options takes ten times as long to build. A validator runs when a new value is made and before anyone is told.
 */
const withFacts = (facts: object, derived?: (value: never) => object) => (control: AbstractControl) => {
  Object.assign(control.value, facts, derived?.(control.value as never));
  return null;
};

const control = <T>(value: T) => new FormControl(value, { nonNullable: true }) as FormControl<T>;

/** One option. Change its `selected` and `quantity`; the form then applies the rules of its group. */
export class OptionFormGroup extends FormGroup<OptionControls> {
  declare readonly value: OptionFormValue;
  declare readonly valueChanges: Observable<OptionFormValue>;
  /** How it stood after the last change, where a refused one leads back to. */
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

  /** None for a copy that stands alone. */
  get group(): ModifierFormGroup | null {
    return (this.parent?.parent as ModifierFormGroup | undefined) ?? null;
  }

  /** What a screen about it is called. Without an alternative it says less than its group: the portion of a sauce. */
  get title(): string {
    const group = this.group?.value;
    return group?.options.length === 1 && isRequired(group) ? group.description : this.value.name;
  }

  /** Puts the option as the rules want it, in silence: the change that made them run tells of it. */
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

/** One option group. */
export class ModifierFormGroup extends FormGroup<{ options: FormArray<OptionFormGroup> }> {
  declare readonly value: ModifierFormValue;
  declare readonly valueChanges: Observable<ModifierFormValue>;
  /** Why the product can't be ordered with the choices of this group. */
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

/** What a product costs as it was chosen, and its calories. */
export class CostAndCalories extends BaseModel {
  cost = 0;
  baseCalories = 0;
  maxCalories = 0;

  constructor(data?: Partial<CostAndCalories>) {
    super();
    this.initialize(data);
  }
}
