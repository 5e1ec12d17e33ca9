import type { PaymentMethodBase } from './payment-method.base';
import { tilesToDeselect, paymentSplit } from './payment-split';

/** Splits the total and the tip between the tiles of the page. Each tile can do this for all of them. */
export class PaymentAmounts {
  constructor(private readonly tile: PaymentMethodBase) {}

  /** Returns the tiles that are shown. */
  tiles(): PaymentMethodBase[] {
    return this.tile.paymentList().flatMap(({ instance }) => (instance?.paymentForm ? [instance] : []));
  }

  /** Sets the amount of each tile. Returns whether gift cards pay for everything. */
  share(): boolean {
    const { basket } = this.tile.state();
    const tiles = this.tiles();
    if (!basket || !tiles.length) return false;
    const { covered, shares } = paymentSplit(tiles, basket.total, basket.tip);
    for (const tile of tiles) {
      const { amount, tip } = shares.get(tile) ?? { amount: 0, tip: 0 };
      tile.setAmount(amount);
      tile.setTip(tip);
      if (!covered || shares.has(tile) || tile.isPayInStore()) tile.enable();
      else {
        tile.disable();
        if (tile.isSelected) tile.deselect();
      }
    }
    return covered;
  }

  /** Deselects the tiles that can't pay together with this one. */
  deselectOthers(): void {
    const { basket, selectedLocation } = this.tile.state();
    if (!basket) return;
    const canSplit = selectedLocation?.supportssplitpayments === true;
    tilesToDeselect(this.tile, this.tiles(), basket.total, canSplit).forEach((tile) => tile.deselect());
  }
}
