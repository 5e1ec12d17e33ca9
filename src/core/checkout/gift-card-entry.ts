import { inject } from '@angular/core';
import { Validators } from '@angular/forms';
import { EMPTY, catchError, debounceTime, distinctUntilChanged, filter, from, switchMap } from 'rxjs';
import { GiftCardBalance } from '../models/billing.model';
import { CoreEnvironment } from '../settings/core-environment';
import { FormService } from '../shell/form.service';
import { CHECK_FIELDS, newGiftCardForm, PaymentForm } from './payment-forms';
import type { PaymentMethodBase } from './payment-method.base';

/** Checks that the guest is a person, and passes the result to `updateCaptcha` of the tile. */
export interface CaptchaWidget {
  execute(): void;
  reset(): void;
}

/** A new gift card: whether it needs its PIN, and its balance. */
export class GiftCardEntry {
  private readonly forms = inject(FormService);
  private answerCaptcha?: (value: string | null) => void;
  private lookup?: { entry: string; answer: Promise<GiftCardBalance> };

  constructor(private readonly tile: PaymentMethodBase) {}

  private get form(): PaymentForm {
    return this.tile.paymentForm!;
  }

  /** Creates the form. After each change of the number, asks the platform whether the card needs its PIN. */
  start(): void {
    const { id, fields } = this.tile.billingScheme;
    this.tile.useForm(newGiftCardForm());
    this.requirePin(fields.some(({ name, isMandatory }) => name === 'pin' && isMandatory));
    const pinRule = this.form.controls.cardNumber!.valueChanges.pipe(
      distinctUntilChanged(),
      debounceTime(500),
      filter((number) => !!number),
      switchMap((number) => from(this.tile.ordering.binValidation(number!, id)).pipe(catchError(() => EMPTY))),
    );
    this.tile.follow(pinRule, (isRequired) => this.requirePin(isRequired));
  }

  /** Looks up the balance. Throws and marks the card number if the card can't pay. */
  async check(): Promise<void> {
    this.forms.dirtyForm(this.form, false);
    if (this.form.invalid) throw new Error(CHECK_FIELDS);
    if (this.isEnteredTwice()) return this.refuse('exists');
    const captcha = await this.passCaptcha();
    const answer = await this.askBalance(captcha).catch(() => this.refuse('lookup'));
    if (!answer.success) return this.refuse('invalid');
    if (answer.balance <= 0) return this.refuse('balance');
    this.tile.giftCardData = answer;
    this.tile.isSubmitted = true;
    this.tile.calculatePayments();
  }

  /** Sends a new request only after a failure, or if the number or the PIN has changed. */
  askBalance(captcha: string | null = null): Promise<GiftCardBalance> {
    const { ordering, basket, billingScheme: scheme, authentication: user } = this.tile;
    const { cardNumber, pin } = this.form.getRawValue();
    const entry = JSON.stringify([cardNumber, pin]);
    if (this.lookup?.entry !== entry) {
      const answer = ordering.giftCardBalance(basket!, cardNumber ?? '', pin ?? '', scheme, user, captcha);
      this.lookup = { entry, answer };
      answer.catch(() => {
        if (this.lookup?.answer === answer) this.lookup = undefined;
      });
    }
    return this.lookup.answer;
  }

  updateCaptcha(answer: string | null): void {
    this.answerCaptcha?.(answer);
  }

  resetCaptcha(): void {
    this.answerCaptcha?.(null);
    this.tile.captchaRef()?.reset();
  }

  private requirePin(isRequired: boolean): void {
    const { pin } = this.form.controls;
    this.tile.pin = isRequired;
    pin!.setValidators(isRequired ? Validators.required : null);
    pin!.updateValueAndValidity();
  }

  private isEnteredTwice(): boolean {
    const numberOf = (tile: PaymentMethodBase) => tile.paymentForm?.value.cardNumber?.replace(/[\s-]/g, '');
    const ready = this.tile.amounts.tiles().filter(({ kind, isSubmitted }) => kind === 'newGiftCard' && isSubmitted);
    return ready.some((tile) => tile !== this.tile && numberOf(tile) === numberOf(this.tile));
  }

  private refuse(reason: 'exists' | 'lookup' | 'invalid' | 'balance'): never {
    this.form.controls.cardNumber!.setErrors({ [reason]: true });
    throw new Error(CHECK_FIELDS);
  }

  private async passCaptcha(): Promise<string | null> {
    const widget = this.tile.captchaRef();
    if (!CoreEnvironment.enableGiftCardRecaptcha || !widget) return null;
    const captcha = await new Promise<string | null>((answer) => {
      this.answerCaptcha = answer;
      widget.execute();
    });
    if (!captcha) throw new Error(CHECK_FIELDS);
    return captcha;
  }
}
