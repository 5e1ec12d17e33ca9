import { Component, OnInit, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { errorsOf } from '../../../core/product/option-rules';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { OptionPictureComponent } from './option-picture.component';

/** A card that opens further choices: a whole group, or those of one option. */
@Component({
  selector: 'app-custom-checkbox-card-pdp',
  templateUrl: './custom-checkbox-card-pdp.component.html',
  styleUrls: ['./checkbox-card.css', './custom-checkbox-card-pdp.component.css'],
  imports: [OptionPictureComponent, SvgIconComponent, TranslatePipe],
})
export class CustomCheckboxCardPdpComponent extends CheckboxCardBase implements OnInit {
  readonly image = input<string | null>(null);
  /** Pictures of the selected options, shown instead of the card's own picture. */
  readonly images = input<string[]>([]);
  /** The price and the calories of the choice. */
  readonly priceAndCalModifier = input<string | null>();
  /** Whether this is an option in the dialog, which is never marked as required. */
  readonly modalOption = input(false);
  readonly hideRequired = input(false);

  /** Whether the guest edits a line of the bag, whose choices were already made. */
  private isEdit = false;

  ngOnInit(): void {
    this.isEdit = !!this.productForm()?.basketProduct;
  }

  protected get pictures(): (string | null)[] {
    return this.images().length ? this.images() : [this.image()];
  }

  /** Whether to mark the card as required. Options that aren't selected need no choices. */
  protected get showsRequired(): boolean {
    const control = this.control();
    const isHidden = this.hideRequired() || this.isEdit || this.modalOption() || this.option?.value.selected === false;
    return !isHidden && !!control && !!this.productForm()?.isRequired(control);
  }

  /** Whether all required choices of the card are made. */
  controlMeetsRequirements(): boolean {
    const control = this.control();
    if (!control) return false;
    const groups = 'options' in control.value ? [control.value] : control.value.modifiers;
    return groups.every((group) => !errorsOf(group, group.options));
  }
}
