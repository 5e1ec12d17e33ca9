/* Simulates the customer-data service. Its calls are stored in `customerData` for tests. Nothing is sent. */
(() => {
  // Read first, because the assignment to `window.mParticle` below replaces the object that holds
  // `config`.
  const { identityCallback, rq } = window.mParticle.config;
  const told = (window.customerData ??= []);
  const tell =
    (call) =>
    (...values) =>
      void told.push([call, ...values]);

  const userOf = ({ email }) => ({
    // The ID depends only on the email: `ann` gives `mpid-ann`, a missing or empty one gives
    // `mpid-guest`.
    getMPID: () => (email ? `mpid-${email}` : 'mpid-guest'),
    getAllUserAttributes: () => ({}),
    setUserAttribute: tell('setUserAttribute'),
    setUserAttributeList: tell('setUserAttributeList'),
    removeUserAttribute: tell('removeUserAttribute'),
  });
  let user = userOf({});
  const identify = (call) => (request, answer) => {
    tell(call)(request.userIdentities);
    // Changes at once, so `getCurrentUser()` returns the new user about 100 ms before `answer`
    // runs.
    user = userOf(request.userIdentities);
    setTimeout(() => answer({ getUser: () => user }), 100);
  };

  window.mParticle = {
    logEvent: tell('logEvent'),
    logPageView: tell('logPageView'),
    Identity: { login: identify('login'), logout: identify('logout'), getCurrentUser: () => user },
    eCommerce: {
      // `rest` starts at the fifth argument, so `rest[5]` is the tenth.
      createProduct: (name, sku, price, quantity, ...rest) => ({ name, sku, price, quantity, attributes: rest[5] }),
      logProductAction: (type, products, attributes, _flags, purchase) =>
        tell('logProductAction')(type, products, attributes, purchase),
    },
  };
  setTimeout(() => {
    identityCallback({ getUser: () => user });
    // Queued functions run after `identityCallback`, in the order of the array.
    for (const then of rq) then();
  }, 100);
})();
