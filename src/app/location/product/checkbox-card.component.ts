import { Component, computed, input } from '@angular/core';
import { CheckboxCardBase } from '../../../core/product/checkbox-card.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomCheckboxCardDefaultComponent } from '../../shared/checkbox-cards/custom-checkbox-card-default.component';
import { CustomCheckboxCardPdpComponent } from '../../shared/checkbox-cards/custom-checkbox-card-pdp.component';

/** An option of the accordion form, with a button for its details, if it has any. */
@Component({
  selector: 'app-checkbox-card',
  templateUrl: './checkbox-card.component.html',
  host: { '[class.informed]': 'hasInfo()' },
  styles: `
    :host {
      position: relative;
      display: block;
    }
    :host(.informed) {
      --room: var(--touch);
    }
    .icon-btn {
      position: absolute;
      top: calc(50% - var(--touch) / 2);
      right: 3rem; /* before the card's check mark */
    }
  `,
  imports: [CustomCheckboxCardDefaultComponent, CustomCheckboxCardPdpComponent, SvgIconComponent],
})
export class CheckboxCardComponent extends CheckboxCardBase {
  readonly image = input<string | null>(null);
  /** Whether a tap deselects a selected card instead of opening it. */
  readonly canBeRemoved = input(false);
  protected readonly hasInfo = computed(() => !!this.canShowInfoIcon());

  protected open(): void {
    if (this.canBeRemoved() && this.isChecked) this.emitRemove.emit();
    else this.openModal.emit();
  }
}
