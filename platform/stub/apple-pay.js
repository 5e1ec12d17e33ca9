/* Simulates Apple Pay: a dialog with "Pay" and "Cancel". */
window.ApplePaySession = class extends EventTarget {
  static STATUS_SUCCESS = 0;
  static STATUS_FAILURE = 1;
  static canMakePayments = () => true;
  static supportsVersion = () => true;

  #sheet = document.createElement('dialog');

  constructor(_version, request) {
    super();
    this.request = request;
  }

  /**
   * Shows the dialog, then asks the page to validate the merchant. "Pay" works only after the page
   * answers with `completeMerchantValidation`.
   */
  begin() {
    this.#sheet.setAttribute('aria-label', 'Wallet');
    this.#sheet.append(`${this.request.total?.label ?? ''} ${this.request.total?.amount ?? ''} `);
    this.#button('Pay', () => {
      const paymentData = { data: 'bG9jYWw=', version: 'EC_v1' };
      const paymentMethod = { displayName: 'Visa 1234', network: 'Visa', type: 'credit' };
      const billingContact = { givenName: 'Wally', familyName: 'Lee', postalCode: '45402' };
      const shippingContact = { emailAddress: 'wally@example.com', phoneNumber: '9375550111' };
      const payment = { token: { paymentData, paymentMethod }, billingContact, shippingContact };
      // The dialog stays open until the page calls `completePayment`. Handlers are looked up when
      // they are needed, so the page may set them after creating the session.
      this.onpaymentauthorized?.({ payment });
    });
    this.#button('Cancel', () => {
      // Closes the dialog before the page hears of it.
      this.abort();
      this.oncancel?.({});
    });
    document.body.append(this.#sheet);
    this.#sheet.showModal();
    // The delay lets `begin` return first, as a real request would.
    setTimeout(() => this.onvalidatemerchant?.({ validationURL: 'https://wallet.example/session' }), 300);
  }

  abort() {
    this.#sheet.remove();
  }

  completeMerchantValidation() {
    // Enables both buttons, though only "Pay" was disabled.
    this.#sheet.querySelectorAll('button').forEach((button) => (button.disabled = false));
  }

  /**
   * Closes the dialog whatever status the page passes.
   */
  completePayment() {
    this.#sheet.remove();
  }

  /** "Pay" is disabled until the merchant is validated. */
  #button(textContent, act) {
    const button = Object.assign(document.createElement('button'), { textContent, disabled: textContent === 'Pay' });
    button.addEventListener('click', act);
    this.#sheet.append(button);
  }
};
