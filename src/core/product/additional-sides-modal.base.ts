import { Directive, ElementRef, OnInit, inject, input, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { hasMetadata } from '../models/menu-metadata';
import { modalCloser } from '../shell/modal-closer';
import { focusMissingChoice } from './missing-choice';
import { ProductForm } from './product-form';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';

/** An option that was opened inside the modal. */
interface NestedSlide {
  /** The copy that the guest changes. */
  copy: OptionFormGroup;
  /** The original of `copy`, on the previous slide. */
  source: OptionFormGroup;
  /** The option's group before this slide was opened. */
  before: ModifierFormGroup;
}

/**
 * The modal with the options of one group, or those inside one option. The guest changes copies, which only `submit`
 * writes back. An option with nested options opens another slide.
 */
@Directive()
export abstract class AdditionalSidesModalBase implements OnInit {
  /** The copy that is changed. */
  readonly data = input.required<ModifierFormGroup | OptionFormGroup>();
  /** The original of `data`. */
  readonly baseData = input.required<ModifierFormGroup | OptionFormGroup>();
  readonly productForm = input.required<ProductForm>();
  /** The layout of the group. */
  readonly modifierMode = input<string | null>();

  protected readonly nestedSlides = signal<NestedSlide[]>([]);
  private readonly close = modalCloser();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngOnInit(): void {
    this.keepChecked(this.data());
  }

  /** Selects an option and opens its nested options, or deselects it. */
  handleNextSlide(option: OptionFormGroup): void {
    const { selected, disabled } = option.value;
    if (disabled && !selected) return;
    const before = option.group!.copy();
    option.patchValue({ selected: !selected });
    // The last choice of a required group may stay selected. Then this tap opens its nested options.
    if (!option.value.selected) return;
    const copy = this.productForm().copyFormControl(option);
    this.keepChecked(copy);
    this.nestedSlides.update((slides) => [...slides, { copy, source: option, before }]);
  }

  /**
   * Saves all slides, from the last to the first, and closes. Stops at an earlier slide with errors. If the current
   * slide has errors, only focuses a missing choice.
   */
  submit(): void {
    if (this.getDisabledState()) return focusMissingChoice(this.host);
    const slide = this.nestedSlides().at(-1);
    if (!slide) {
      this.productForm().applyChoices(this.data(), this.baseData());
      return void this.close(this.baseData());
    }
    this.productForm().applyChoices(slide.copy, slide.source);
    this.sliderGoBack();
    if (!this.getDisabledState()) this.submit();
  }

  /** Closes the current slide and undoes its changes. On the first slide, closes the modal. */
  dismissModal(result?: unknown): void {
    const slide = this.nestedSlides().at(-1);
    if (!slide) return void this.close(result);
    this.productForm().applyChoices(slide.before, slide.source.group!);
    this.sliderGoBack();
  }

  sliderGoBack(): void {
    this.nestedSlides.update((slides) => slides.slice(0, -1));
  }

  /** Whether the current slide has errors, such as missing choices. */
  getDisabledState(): boolean {
    return this.getDisabledForGroup(this.nestedSlides().at(-1)?.copy ?? this.data());
  }

  getDisabledForGroup(control: ModifierFormGroup | OptionFormGroup): boolean {
    if (control instanceof ModifierFormGroup) {
      return !!control.customErrors || control.controls.options.controls.some((o) => this.getDisabledForGroup(o));
    }
    const groups = control.controls.modifiers.controls.filter((group) => !this.hasOwnCard(group));
    return groups.some((group) => this.getDisabledForGroup(group));
  }

  hasNestedModifiers(option: OptionFormGroup): boolean {
    return this.productForm().hasNestedModifiers(option);
  }

  /** Whether the group has its own card on the product page, so that its choices are optional here. */
  private hasOwnCard({ value }: ModifierFormGroup): boolean {
    const isSibling = this.modifierMode() === 'render-nested-options-as-sibling';
    return isSibling && !hasMetadata(value, 'layout', 'render-option-as-child');
  }

  /** Checks the copy now and after each change. The subscription ends with the copy. */
  private keepChecked(copy: ModifierFormGroup | OptionFormGroup): void {
    const check = () => this.productForm().validate(copy);
    check();
    (copy.valueChanges as Observable<unknown>).subscribe(check);
  }
}
