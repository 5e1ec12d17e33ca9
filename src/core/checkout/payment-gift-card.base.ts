/*
 * Checks a newly entered gift card before it can pay. While the guest types, a lookup of the
 * number decides whether the PIN is required. The check itself runs in a fixed order: form rules,
 * duplicates among the other tiles, captcha, balance. A card that passes stores its balance,
 * counts as submitted and starts a new split of the total; otherwise the check throws. The form
 * with its `cardNumber` and `pin` controls must exist before `startGiftCard` runs.
 */
import { Directive, inject, viewChild } from '@angular/core';
import { Validators } from '@angular/forms';
import { EMPTY, catchError, debounceTime, distinctUntilChanged, filter, from, switchMap } from 'rxjs';
import { GiftCardBalance } from '../models/billing.model';
import { CoreEnvironment } from '../settings/core-environment';
import { FormService } from '../shell/form.service';
import { PaymentTileBase } from './payment-tile.base';

/** Asks whether a person is there, and answers through `updateCaptcha` of the tile. */
export interface CaptchaWidget {
  execute(): void;
  reset(): void;
}

/** What the page says when fields of a payment need another look; each field says the rest itself. */
export const CHECK_FIELDS = 'Please check your payment information and try again.';

/** This layer looks up the gift card that the guest enters. */
@Directive()
export abstract class PaymentGiftCardBase extends PaymentTileBase {
  protected readonly forms = inject(FormService);
  protected readonly captchaRef = viewChild<CaptchaWidget>('captchaRef');

  /** The card needs its PIN. */
  pin = false;
  private captchaValue: string | null = null;
  /**
   * Resolves the promise that `passCaptcha` waits for. Later calls change nothing, because a
   * promise settles only once.
   */
  private answerCaptcha?: (value: string | null) => void;
  private lookup?: { entry: string; answer: Promise<GiftCardBalance> };

  /** The guest is done with entering the card. What is wrong shows at the fields. */
  async validateBalance(): Promise<void> {
    await this.valid().catch(() => undefined);
    this.resetCaptcha();
  }

  updateCaptcha(answer: string | null): void {
    this.answerCaptcha?.(answer);
  }

  resetCaptcha(): void {
    // Ends a check that still waits for the captcha: `null` makes `passCaptcha` throw instead of
    // waiting forever.
    this.answerCaptcha?.(null);
    this.captchaValue = null;
    this.captchaRef()?.reset();
  }

  protected startGiftCard(): void {
    this.requirePin(this.billingScheme.fields.some(({ name, isMandatory }) => name === 'pin' && isMandatory));
    // A newer number drops the pending answer for the old one. `catchError` sits inside
    // `switchMap`, so a failed request ends only itself: the PIN rule stays as it was, and later
    // numbers are still looked up.
    const pinRule = this.paymentForm!.controls.cardNumber!.valueChanges.pipe(
      distinctUntilChanged(),
      debounceTime(500),
      filter((number) => !!number),
      switchMap((number) =>
        from(this.ordering.binValidation(number!, this.billingScheme.id)).pipe(catchError(() => EMPTY)),
      ),
    );
    this.follow(pinRule, (isRequired) => this.requirePin(isRequired));
  }

  protected async checkGiftCard(): Promise<true> {
    const form = this.paymentForm!;
    this.forms.dirtyForm(form, false);
    if (form.invalid) throw new Error(CHECK_FIELDS);
    if (this.isEnteredTwice()) return this.refuse('exists');
    await this.passCaptcha();
    // Only a failed request becomes `lookup`. An answer without success becomes `invalid`, and a
    // balance of 0 becomes `balance`.
    const answer = await this.askBalance().catch(() => this.refuse('lookup'));
    if (!answer.success) return this.refuse('invalid');
    if (answer.balance <= 0) return this.refuse('balance');
    this.giftCardData = answer;
    this.isSubmitted = true;
    this.calculatePayments();
    return true;
  }

  /** One question for one entry, whoever needs the answer: a card is locked after a few wrong PINs. */
  protected askBalance(): Promise<GiftCardBalance> {
    const { cardNumber, pin } = this.paymentForm!.getRawValue();
    // The array keeps both parts distinct: number 12 with PIN 3 and number 1 with PIN 23 would
    // both read 123 if joined.
    const entry = JSON.stringify([cardNumber, pin]);
    if (this.lookup?.entry !== entry) {
      const answer = this.ordering.giftCardBalance(
        this.basket!,
        cardNumber ?? '',
        pin ?? '',
        this.billingScheme,
        this.authentication,
        this.captchaValue,
      );
      this.lookup = { entry, answer };
      // Forgets a failed request so that it can be repeated, while an answer that refuses the card
      // is kept. The comparison stops a late failure from removing a newer lookup.
      answer.catch(() => {
        if (this.lookup?.answer === answer) this.lookup = undefined;
      });
    }
    return this.lookup.answer;
  }

  private requirePin(isRequired: boolean): void {
    const { pin } = this.paymentForm!.controls;
    this.pin = isRequired;
    pin!.setValidators(isRequired ? Validators.required : null);
    // New validators take effect only when the control is validated again.
    pin!.updateValueAndValidity();
  }

  private isEnteredTwice(): boolean {
    // Ignores spaces and hyphens, so 1234-5678 and 1234 5678 count as the same card.
    const numberOf = (tile: PaymentTileBase) => tile.paymentForm?.value.cardNumber?.replace(/[\s-]/g, '');
    const ready = this.tilesInUse().filter((tile) => tile !== this.self && tile.kind === this.kind && tile.isSubmitted);
    return ready.some((tile) => numberOf(tile) === numberOf(this));
  }

  private refuse(reason: 'exists' | 'lookup' | 'invalid' | 'balance'): never {
    this.paymentForm!.controls.cardNumber!.setErrors({ [reason]: true });
    throw new Error(CHECK_FIELDS);
  }

  private async passCaptcha(): Promise<void> {
    const widget = this.captchaRef();
    if (!CoreEnvironment.enableGiftCardRecaptcha || !widget) return;
    this.captchaValue = await new Promise<string | null>((answer) => {
      this.answerCaptcha = answer;
      widget.execute();
    });
    if (!this.captchaValue) throw new Error(CHECK_FIELDS);
  }
}
