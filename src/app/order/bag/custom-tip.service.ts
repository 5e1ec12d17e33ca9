import { Injectable } from '@angular/core';
import { distinctUntilChanged, filter } from 'rxjs/operators';
import { TipService } from '../../../core/bag/tip.service';

/** Tips only if the restaurant accepts them. The basket's suggested percentage is the default, if it is a preset. */
@Injectable({ providedIn: 'root' })
export class CustomTipService extends TipService {
  override watchBasket(): void {
    this.follow(
      this.selectors.basket.pipe(
        filter((basket) => !!basket && (basket.allowstip || basket.tip > 0)),
        distinctUntilChanged(
          (before, after) => before?.subtotal === after?.subtotal && before?.allowstip === after?.allowstip,
        ),
      ),
    );
  }

  override async applyDefaultTip(): Promise<void> {
    const suggested = this.setPercentAmounts.findIndex((percent) => percent === this.basket?.suggestedtippercentage);
    await this.applyByDefault(suggested < 0 ? this.defaultTipKey : suggested);
  }
}
