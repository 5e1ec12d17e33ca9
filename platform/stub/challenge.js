/* Simulates the bot challenge, with a button for each result. */
window.turnstile = {
  render(container, options) {
    // Accepts a selector or the element itself.
    const place = typeof container === 'string' ? document.querySelector(container) : container;
    const outcomes = {
      // Both buttons give the same token; the second argument alone tells whether clearance came
      // with it.
      Verify: () => options.callback('local-token', true),
      'Verify without clearance': () => options.callback('local-token', false),
      Fail: () => options['error-callback']('300030'),
    };
    const buttons = Object.entries(outcomes).map(([label, act]) => {
      const button = Object.assign(document.createElement('button'), { type: 'button', textContent: label });
      button.addEventListener('click', act);
      return button;
    });
    // Fills the container after `render` has returned its widget id.
    setTimeout(() => place.replaceChildren(...buttons), 300);
    return 'local-widget';
  },
  reset() {},
  remove() {},
};
