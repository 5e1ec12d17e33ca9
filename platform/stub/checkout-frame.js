/* Simulates the ordering platform's checkout fields, which submit the payment themselves. */
(() => {
  // Must be read while the script runs; `currentScript` is `null` in later callbacks.
  const { origin } = new URL(document.currentScript.src);

  const draw = (elementId, label, { placeholder = '' } = {}) => {
    const input = document.createElement('input');
    input.inputMode = 'numeric';
    input.placeholder = placeholder;
    input.setAttribute('aria-label', label);
    input.style.cssText = 'width: 100%; height: 100%; border: 0; background: none; font: inherit';
    document.getElementById(elementId).replaceChildren(input);
    return input;
  };

  class CheckoutFrame {
    /**
     * Only these events exist; `on` ignores others.
     */
    #actions = { ready: [], success: [], error: [] };
    #elements;
    #inputs;

    constructor(elements) {
      this.#elements = elements;
    }

    on(event, action) {
      this.#actions[event]?.push(action);
    }

    /**
     * Must come before `submit`, which reads the inputs drawn here. Missing ids throw at once,
     * before anything is drawn.
     */
    initialize({ brandAccessId, basketGuid, cardNumber, cvv }) {
      if (!brandAccessId) throw new Error('The brand access id is missing.');
      if (!basketGuid) throw new Error('The basket guid is missing.');
      this.#inputs = [
        draw(this.#elements.cardElement, 'Card number', cardNumber),
        draw(this.#elements.cvvElement, 'Security code', cvv),
      ];
      setTimeout(() => this.#tell('ready'), 300);
    }

    /**
     * The basket id goes into the path, the rest into the body. Results are reported through
     * events, not returned.
     */
    async submit({ id, ...payment }) {
      const [cardnumber, cvv] = this.#inputs.map(({ value }) => value.replace(/\D/g, ''));
      await new Promise((wait) => setTimeout(wait, 300));
      // A failed check leaves its message and a passed one `false`, which the filter drops. Both
      // fields can fail at once.
      const invalid = [
        !/^\d{13,19}$/.test(cardnumber) && 'Invalid credit card number',
        !/^\d{3,4}$/.test(cvv) && 'Invalid CVV',
      ].filter(Boolean);
      if (invalid.length)
        return this.#tell(
          'error',
          invalid.map((description) => ({ code: 202, description })),
        );

      // Accounts with another billing method pass unchanged. One with "creditcard" or no method
      // gets the typed card, so the page never has to know the number.
      const billingaccounts = (payment.billingaccounts ?? []).map((account) =>
        account.billingmethod && account.billingmethod !== 'creditcard'
          ? account
          : { ...account, billingmethod: 'creditcard', cardnumber, cvv },
      );
      // Without accounts the card goes at the top level. It is spread after the payment and so
      // replaces a billing method given there.
      const card = billingaccounts.length ? { billingaccounts } : { billingmethod: 'creditcard', cardnumber, cvv };
      const answer = await fetch(`${origin}/api/olo/baskets/${id}/submit`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ ...payment, ...card }),
      });
      const body = await answer.json();
      if (answer.ok) return this.#tell('success', body);
      // Puts a refusal into the same list form as the field errors, so one listener handles both.
      return this.#tell('error', [{ code: body.num, description: body.message }]);
    }

    #tell(event, data) {
      this.#actions[event].forEach((action) => action(data));
    }
  }

  window.Olo = { CheckoutFrame };
})();
