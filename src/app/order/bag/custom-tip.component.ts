import { Component, ElementRef, Injector, afterNextRender, computed, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TipSelectorBase } from '../../../core/bag/tip-selector.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PricePipe } from '../../../core/util/price.pipe';

/** The row of tips in the bag: none, the presets, another amount. */
@Component({
  selector: 'app-custom-tip',
  templateUrl: './custom-tip.component.html',
  styleUrl: './custom-tip.component.css',
  imports: [PricePipe, TranslatePipe, SvgIconComponent],
})
export class CustomTipComponent extends TipSelectorBase {
  protected readonly inDollars = computed(() => this.tips.offersDollars(this.basket()?.subtotal ?? 0));
  protected readonly presets = computed(() =>
    this.inDollars() ? this.tips.setAmounts.map((value) => ({ key: value, value })) : this.percentAmounts(),
  );

  private readonly amount = viewChild<ElementRef<HTMLInputElement>>('amount');
  private readonly injector = inject(Injector);

  /** Also focuses the field for another amount when it opens. */
  override setOther(on: boolean): Promise<void> {
    if (on) afterNextRender(() => this.amount()?.nativeElement.focus(), { injector: this.injector });
    return super.setOther(on);
  }

  protected isChosen(amount: number): boolean {
    return !this.other() && this.tip() > 0 && this.tip() === amount;
  }

  /** A tap on the selected dollar amount removes the tip. */
  protected choosePreset(index: number): Promise<void> {
    const isTakenBack = this.inDollars() && this.isChosen(this.presets()[index].value);
    return this.setIndex(isTakenBack ? null : index);
  }
}
