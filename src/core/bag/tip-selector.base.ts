import { Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest } from 'rxjs';
import { distinctUntilChanged, map } from 'rxjs/operators';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { toUSD } from '../util/number';
import { orderingFailure } from '../util/ordering-failure';
import { TipService } from './tip.service';

@Directive()
export abstract class TipSelectorBase {
  protected readonly tips = inject(TipService);
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);

  readonly basket = toSignal(this.selectors.basket);
  readonly percentAmounts = toSignal(this.tips.percentAmounts, { requireSync: true });

  /** The amount that is shown as selected. It may not be saved yet. */
  readonly tip = signal(0);
  /** Whether the field for another amount is open, and its text. */
  readonly other = signal(false);
  readonly otherTip = signal('0.00');
  /** The error after the last choice. */
  readonly tipError = signal('');
  private changes = 0;

  constructor() {
    // Ignore other changes of the basket, otherwise they would overwrite the guest's input.
    const tip = this.selectors.basket.pipe(
      map((basket) => basket?.tip),
      distinctUntilChanged(),
    );
    combineLatest([tip, this.selectors.tipIndex])
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.showTip());
  }

  /** Selects the preset with this index, or no tip. */
  async setIndex(index: number | null): Promise<void> {
    this.other.set(false);
    const amount = index === null ? 0 : this.tips.getValue(index);
    await this.send(amount ?? 0, index === null ? this.tips.setTip(0, false) : this.tips.setTipIndex(index, false));
  }

  async setValue(text: string): Promise<void> {
    const amount = toUSD(Number(text)) || 0;
    await this.send(amount, this.tips.setTip(amount, false));
  }

  /**
   * Opens the field for another amount, or closes it and removes the tip. The field starts at 0.00, because digits
   * after an old amount would make a huge tip.
   */
  async setOther(on: boolean): Promise<void> {
    if (!on) return this.setIndex(null);
    this.otherTip.set('0.00');
    this.other.set(true);
  }

  applyTip(): Promise<void> {
    return this.setValue(this.otherTip());
  }

  /** With `autoFormatCurrencyInput`, reads typed digits as cents: 1, 2, 5 becomes 0.01, 0.12, 1.25. */
  formatInput({ target }: Event): void {
    const field = target as HTMLInputElement;
    if (CoreEnvironment.autoFormatCurrencyInput) {
      field.value = (Number(field.value.replace(/\D/g, '')) / 100).toFixed(2);
    }
    this.otherTip.set(field.value);
  }

  private async send(amount: number, change: Promise<void>): Promise<void> {
    this.changes++;
    this.tip.set(amount);
    this.tipError.set('');
    const error = await change.then(
      () => '',
      (failure) => this.wordFailure(failure),
    );
    // Ignore this result if another choice is pending.
    if (--this.changes) return;
    this.tipError.set(error);
    if (error) this.tip.set(this.basketTip());
    else this.showTip();
  }

  /** Returns the text of the failure. If the tip certainly hasn't changed, the text says so. */
  private wordFailure(failure: unknown): string {
    const { message } = orderingFailure(failure);
    return this.actions.isBasketUnsure() ? message : `Your tip has not changed. ${message}`;
  }

  private showTip(): void {
    if (this.changes) return;
    const { tipIndex } = this.selectors.now();
    const tip = this.basketTip();
    this.tip.set(tip);
    // Keep an open field while a preset is selected, because the guest may be typing.
    if (this.other() && tipIndex != null) return;
    this.other.set(tipIndex == null && tip > 0);
    this.otherTip.set(tip.toFixed(2));
  }

  private basketTip(): number {
    return this.selectors.now().basket?.tip ?? 0;
  }
}
