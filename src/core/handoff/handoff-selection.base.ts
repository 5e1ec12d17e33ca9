import { Directive, computed, inject, linkedSignal, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CardChoice } from '../product/checkbox-card.base';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { unavailableLines } from './refused-lines';

/** Lets the guest select one of the restaurant's hand-offs, without changing the basket. */
@Directive()
export abstract class HandoffSelectionBase {
  private readonly basket = toSignal(inject(AppStateSelectors).basket, { requireSync: true });
  readonly valueChanged = output<true>();

  readonly selectedLocation = computed(() => this.basket()?.restaurant);
  readonly supportedHandoffModes = computed(() => {
    const modes = this.selectedLocation()?.getSupportedHandoffModes() ?? [];
    return modes.filter((mode) => !unavailableLines(mode, this.basket()).length);
  });

  /** Reset at each change of the basket, whose hand-off is newer than an unconfirmed selection. */
  readonly selectedHandoff = linkedSignal(() => {
    const mode = this.basket()?.deliverymode ?? null;
    return mode === 'pickup' && !this.selectedLocation()?.canpickup ? null : mode;
  });

  selectHandoffOption({ value, checked }: CardChoice): void {
    const mode = this.supportedHandoffModes().find((offered) => offered === value);
    this.selectedHandoff.set((checked && mode) || null);
    this.valueChanged.emit(true);
  }
}
