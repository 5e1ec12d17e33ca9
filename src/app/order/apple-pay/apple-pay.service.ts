/*
 * Takes a basket through an Apple Pay payment. `checkout` chooses the phone's sheet or the
 * browser's, fills it with the basket's cost rows and total, and gives the authorized payment with
 * the guest's contact data to the caller's handler. The sheet is told of success only after the
 * handler has finished, so a failed order ends as a failure there too. In the browser, the sheet
 * first asks for a merchant session, which is requested from the platform. Failures are passed on
 * to the caller in both cases.
 */
import { DOCUMENT } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { PlatformClient } from '../../../core/api/platform-client.service';
import { ApplePayCheckout, WalletContact, WalletHandler } from '../../../core/checkout/apple-pay';
import { costRows } from '../../../core/checkout/cost-rows';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { Basket } from '../../../core/models/basket.model';
import { NativeApplePay, NativePaymentItem, NativePaymentResult } from '../../../core/native/apple-pay.adapter';
import { isProgrammingError } from '../../../core/util/failure-texts';
import { Logger } from '../../../core/util/logger.service';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { Environment } from '../../settings/environment';
import {
  LATEST_APPLE_PAY_WEB_API_VERSION,
  MerchantCapabilities,
  SupportedNetworks,
  TotalPaymentLabel,
} from './apple-pay.tokens';
import { WebPayment, WebPaymentSessions, webContact } from './web-payment-session';

/** Thrown when the guest closes the browser's sheet. */
const CANCEL = { type: 'cancel' };

/** Pays with Apple Pay, using the phone's sheet in the app and the browser's on the web site. */
@Injectable()
export class ApplePayService implements ApplePayCheckout {
  private readonly phone = inject(NativeApplePay);
  private readonly platform = inject(Platform);
  private readonly actions = inject(AppStateActions);
  private readonly client = inject(PlatformClient);
  private readonly page = inject(DOCUMENT).defaultView as { ApplePaySession?: WebPaymentSessions } | null;
  private readonly supportedNetworks = inject(SupportedNetworks);
  private readonly totalLabel = inject(TotalPaymentLabel);
  private readonly merchantCapabilities = inject(MerchantCapabilities);
  private readonly logger = new Logger('ApplePayService');

  isAvailableForIOS(): boolean {
    return !!Environment.merchantIdentifier && !!Environment.isMobileApp && this.platform.is('ios');
  }

  isAvailableForWEB(): boolean {
    if (Environment.isMobileApp) return false;
    try {
      // A missing `ApplePaySession` gives false, and so does a browser without a supported
      // version, which `payOnWeb` needs to open its sheet.
      return !!this.page?.ApplePaySession?.canMakePayments() && !!this.getNewestSupportedVersion();
    } catch {
      return false; // `canMakePayments` throws on a page without HTTPS
    }
  }

  getNewestSupportedVersion(): number | undefined {
    // Lists the versions from the highest down to 1, so the first match is the newest. If the
    // browser supports them up to 6, the result is 6; if it supports none, `undefined`.
    const versions = Array.from({ length: LATEST_APPLE_PAY_WEB_API_VERSION }, (_, index) => index + 1).reverse();
    return versions.find((version) => this.page?.ApplePaySession?.supportsVersion(version));
  }

  /**
   * Resolves with the handler's result on the web, and with nothing on the phone.
   */
  async checkout(basket: Basket, _tile: PaymentMethodBase, handler: WalletHandler): Promise<unknown> {
    try {
      if (this.isAvailableForIOS()) return await this.payOnPhone(basket, handler);
      if (this.isAvailableForWEB()) return await this.payOnWeb(basket, handler);
      throw new Error('Apple Pay is not available here.');
    } catch (failure) {
      // Closing the browser's sheet is the guest's choice, so it isn't logged, but the caller
      // still receives it.
      if (failure !== CANCEL) this.logger.error('The payment by Apple Pay has failed', failure);
      throw failure;
    }
  }

  /** Returns the rows that add up to the total. */
  getOrderItems(basket: Basket): NativePaymentItem[] {
    // The total is left out, because it is passed separately and would otherwise be there twice. A
    // subtotal of 10, a coupon of -2, a fee of 0.1, a tip of 1 and a tax of 0.9 make a total of
    // 10.
    return costRows(basket)
      .filter(({ kind }) => kind !== 'total')
      .map(({ kind, label, amount }) => ({ label: kind === 'subtotal' ? kind : label, amount }));
  }

  getTotalOrderItem({ total }: Basket): NativePaymentItem {
    return { label: this.totalLabel, amount: total };
  }

  getApplePaySession(body: { validationUrl: string }): Promise<unknown> {
    const query: [string, string][] = [['clientid', String(Environment.apiClientId)]];
    return this.client.send('post', `${Environment.apiBaseUrl}/apple-pay/create-session`, { query, body });
  }

  private async payOnPhone(basket: Basket, handler: WalletHandler): Promise<void> {
    try {
      const payment = await this.phone.makePaymentRequest({
        items: [...this.getOrderItems(basket), this.getTotalOrderItem(basket)],
        shippingMethods: [],
        merchantIdentifier: Environment.merchantIdentifier,
        currencyCode: 'USD',
        countryCode: 'US',
        shippingAddressRequirement: ['name', 'email', 'phone'],
        billingAddressRequirement: ['name', 'postcode'],
        supportedNetworks: this.supportedNetworks,
        merchantCapabilities: this.merchantCapabilities,
      });
      // Awaited inside the `try`, so that a failed order also ends the phone's transaction with
      // `failure`.
      await handler(payment, phoneContact(payment));
    } catch (failure) {
      this.alertDevelopers(failure);
      await this.phone.completeLastTransaction('failure');
      throw failure;
    }
    // Outside the `try`, so that an error here doesn't report a `failure` after the handler has
    // succeeded.
    await this.phone.completeLastTransaction('success');
  }

  /** Outside production, shows the failure in an alert, because a phone's log isn't visible. */
  private alertDevelopers(failure: unknown): void {
    if (Environment.production) return;
    const { message } = isProgrammingError(failure) ? failure : orderingFailure(failure);
    const text = `(this message will not be shown in production) error with apple pay: ${message}`;
    void tellGuest(this.actions, { text });
  }

  private payOnWeb(basket: Basket, handler: WalletHandler): Promise<unknown> {
    // `checkout` has just called `isAvailableForWEB`, so the session class and a supported version
    // exist.
    const Session = this.page!.ApplePaySession!;
    const session = new Session(this.getNewestSupportedVersion()!, {
      countryCode: 'US',
      currencyCode: 'USD',
      merchantCapabilities: ['supports3DS'],
      lineItems: this.getOrderItems(basket),
      supportedNetworks: this.supportedNetworks,
      requiredBillingContactFields: ['postalAddress', 'name'],
      requiredShippingContactFields: ['name', 'email', 'phone'],
      total: this.getTotalOrderItem(basket),
    });
    const pay = async ({ token, ...contacts }: WebPayment) => {
      try {
        const outcome = await handler(token, webContact(contacts));
        session.completePayment(Session.STATUS_SUCCESS);
        return outcome;
      } catch (failure) {
        session.completePayment(Session.STATUS_FAILURE);
        throw failure;
      }
    };
    // The promise settles once: whichever comes first of a finished payment, a closed sheet or a
    // failed merchant request decides, and later calls have no effect.
    return new Promise((done, fail) => {
      session.onvalidatemerchant = ({ validationURL: validationUrl }) =>
        this.getApplePaySession({ validationUrl }).then(
          (merchant) => session.completeMerchantValidation(merchant),
          (failure) => {
            // Without a merchant session the sheet can't go on, so it is closed here.
            session.abort();
            fail(failure);
          },
        );
      session.onpaymentauthorized = ({ payment }) => pay(payment).then(done, fail);
      session.oncancel = () => fail(CANCEL);
      // Comes last, because the handlers have to be in place before the sheet emits events.
      // Nothing is awaited between the call of `checkout` and this line, since browsers open the
      // sheet only in direct response to the guest's tap.
      session.begin();
    });
  }
}

/**
 * Takes the name and the zip from the billing data, and the email and phone number from the
 * shipping data, matching the fields that `payOnPhone` requests.
 */
function phoneContact(payment: NativePaymentResult): WalletContact {
  return {
    firstname: payment.billingNameFirst,
    lastname: payment.billingNameLast,
    emailaddress: payment.shippingEmailAddress,
    contactnumber: payment.shippingPhoneNumber,
    zip: payment.billingPostalCode,
  };
}
