/* Simulates the hosted card fields, which give the page an id instead of the card number. */
(() => {
  // `currentScript` is set only while the script first runs, so the origin is read now and kept
  // for `submit`.
  const { origin } = new URL(document.currentScript.src);
  const FIELDS = { cardNumber: 'Card number', cvv: 'Security code' };
  const actions = { ready: [], validate: [], success: [] };
  const inputs = {};

  const tell = (event, data) => actions[event].forEach((action) => action(data));
  // Drops spaces and hyphens: "4111 1111" gives "41111111". A field that isn't drawn yet gives an
  // empty text.
  const digits = (name) => inputs[name]?.value.replace(/\D/g, '') ?? '';
  // Goes by the first digit alone; with no digits the brand is "unknown".
  const brandOf = (number) =>
    ({ 2: 'mastercard', 3: 'amex', 4: 'visa', 5: 'mastercard', 6: 'discover' })[number[0]] ?? 'unknown';

  const draw = (name, { placeholderElementId, inputType = 'text' }) => {
    const input = document.createElement('input');
    input.type = inputType;
    input.autocomplete = name === 'cvv' ? 'cc-csc' : 'cc-number';
    input.setAttribute('aria-label', FIELDS[name]);
    input.style.cssText = 'width: 100%; height: 100%; border: 0; background: none; font: inherit';
    document.getElementById(placeholderElementId).replaceChildren(input);
    // Removes the earlier input if the fields are drawn again, perhaps in another place.
    inputs[name]?.remove();
    inputs[name] = input;
  };

  window.Inline = {
    initTokenize(_merchantId, fields) {
      for (const name of Object.keys(FIELDS)) draw(name, fields[name]);
      // Comes late enough for listeners that the page adds right after this call.
      setTimeout(() => tell('ready'), 300);
    },
    on(event, action) {
      // Events without a list are ignored.
      actions[event]?.push(action);
    },
    setStyle(name, cssText) {
      if (inputs[name]) inputs[name].style.cssText += `;${cssText}`;
    },
    setPlaceholder(name, text) {
      if (inputs[name]) inputs[name].placeholder = text;
    },
    // Reports "validate" in either case, but fetches an id and reports "success" only if both
    // fields are valid. The page learns lengths and validity, never the digits.
    async submit() {
      const [cardnumber, cvv] = [digits('cardNumber'), digits('cvv')];
      // Checks only the number of digits, except that card numbers ending in 9030 count as
      // invalid, too.
      const fields = {
        cardNumber: {
          valid: /^\d{13,19}$/.test(cardnumber) && !cardnumber.endsWith('9030'),
          length: cardnumber.length,
        },
        cvv: { valid: /^\d{3,4}$/.test(cvv), length: cvv.length },
      };
      const hasErrors = !fields.cardNumber.valid || !fields.cvv.valid;
      await new Promise((wait) => setTimeout(wait, 300));
      tell('validate', { hasErrors, fields });
      if (hasErrors) return;
      const answer = await fetch(`${origin}/stub/card-fields/tokens`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ cardnumber, cvv }),
      });
      const { transactionId } = await answer.json();
      const cardInfo = {
        brand: brandOf(cardnumber),
        issuer: 'LOCAL BANK',
        type: 'credit',
        distinction: 'consumer',
        country: 'US',
      };
      tell('success', { transactionId, result: 'ok', cardInfo });
    },
  };
})();
