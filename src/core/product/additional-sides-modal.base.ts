import { Directive, OnInit, input, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { hasMetadata } from '../models/menu-metadata';
import { modalCloser } from '../shell/modal-closer';
import { ProductForm } from './product-form';
import { ModifierFormGroup, OptionFormGroup } from './product-form-groups';

/** An option that was opened inside the modal. */
interface NestedSlide {
  /** What the guest changes. */
  copy: OptionFormGroup;
  /** The option on the slide before. */
  source: OptionFormGroup;
  /** The group of that option, as it was before the tap that opened it. */
  before: ModifierFormGroup;
}

/**
 * The modal in which a guest makes the choices of one group, or those inside one option. It works on copies: Save writes them
 * back, everything else leaves the product as it was. An option with choices of its own opens the next slide.
 */
@Directive()
export abstract class AdditionalSidesModalBase implements OnInit {
  /** The copy that is changed. */
  readonly data = input.required<ModifierFormGroup | OptionFormGroup>();
  /** What it was copied from. */
  readonly baseData = input.required<ModifierFormGroup | OptionFormGroup>();
  readonly productForm = input.required<ProductForm>();
  /** The layout of the group. */
  readonly modifierMode = input<string | null>();

  protected readonly nestedSlides = signal<NestedSlide[]>([]);
  private readonly close = modalCloser();

  ngOnInit(): void {
    this.keepChecked(this.data());
  }

  /** Chooses an option and shows the choices inside it, or takes it off. */
  handleNextSlide(option: OptionFormGroup): void {
    const { selected, disabled } = option.value;
    if (disabled && !selected) return;
    const before = option.group!.copy();
    option.patchValue({ selected: !selected });
    // The one choice of a required group stays chosen: that tap wants to change what is inside.
    if (!option.value.selected) return;
    const copy = this.productForm().copyFormControl(option);
    this.keepChecked(copy);
    this.nestedSlides.update((slides) => [...slides, { copy, source: option, before }]);
  }

  /** Saves slide by slide, down to the product, unless one of them still lacks something. */
  submit(): void {
    const slide = this.nestedSlides().at(-1);
    if (!slide) {
      this.productForm().applyChoices(this.data(), this.baseData());
      return void this.close(this.baseData());
    }
    this.productForm().applyChoices(slide.copy, slide.source);
    this.sliderGoBack();
    if (!this.getDisabledState()) this.submit();
  }

  /** Leaves the slide on show as if it had never been opened; the first one closes the modal. */
  dismissModal(result?: unknown): void {
    const slide = this.nestedSlides().at(-1);
    if (!slide) return void this.close(result);
    this.productForm().applyChoices(slide.before, slide.source.group!);
    this.sliderGoBack();
  }

  sliderGoBack(): void {
    this.nestedSlides.update((slides) => slides.slice(0, -1));
  }

  /** Whether something is missing on the slide on show. */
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

  /** A second side has a card on the product page: it can be chosen here, but needn't be. */
  private hasOwnCard({ value }: ModifierFormGroup): boolean {
    const isSibling = this.modifierMode() === 'render-nested-options-as-sibling';
    return isSibling && !hasMetadata(value, 'layout', 'render-option-as-child');
  }

  /** The subscription hangs on the copy alone, and goes with it. */
  private keepChecked(copy: ModifierFormGroup | OptionFormGroup): void {
    const check = () => this.productForm().validate(copy);
    check();
    (copy.valueChanges as Observable<unknown>).subscribe(check);
  }
}
