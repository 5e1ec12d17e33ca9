import { Component, OnInit, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { errorsOf } from '../../../core/product/option-rules';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { OptionPictureComponent } from './option-picture.component';

/** A card behind which more is chosen: in a whole group, or inside one option. */
@Component({
  selector: 'app-custom-checkbox-card-pdp',
  templateUrl: './custom-checkbox-card-pdp.component.html',
  styleUrls: ['./checkbox-card.css', './custom-checkbox-card-pdp.component.css'],
  imports: [OptionPictureComponent, SvgIconComponent, TranslatePipe],
})
export class CustomCheckboxCardPdpComponent extends CheckboxCardBase implements OnInit {
  readonly image = input<string | null>(null);
  /** Of what is chosen behind the card; they take the place of its own picture. */
  readonly images = input<string[]>([]);
  /** What the choice costs, and its calories. */
  readonly priceAndCalModifier = input<string | null>();
  /** An option inside the modal: chosen or not, but never told as required. */
  readonly modalOption = input(false);
  readonly hideRequired = input(false);

  /** Whoever edits a line of the bag has made these choices before. */
  private isEdit = false;

  ngOnInit(): void {
    this.isEdit = !!this.productForm()?.basketProduct;
  }

  protected get pictures(): (string | null)[] {
    return this.images().length ? this.images() : [this.image()];
  }

  /** An option that isn't chosen needs nothing. */
  protected get showsRequired(): boolean {
    const control = this.control();
    const isHidden = this.hideRequired() || this.isEdit || this.modalOption() || this.option?.value.selected === false;
    return !isHidden && !!control && !!this.productForm()?.isRequired(control);
  }

  /** Whether all that has to be chosen behind the card is. */
  controlMeetsRequirements(): boolean {
    const control = this.control();
    if (!control) return false;
    const groups = 'options' in control.value ? [control.value] : control.value.modifiers;
    return groups.every((group) => !errorsOf(group, group.options));
  }
}
