/*
 * Drives the queue behind `AppStateActions` with fake time, to check who waits for whom and for
 * how long. The answers given to `facadeWith` replace requests by name, and `sent` lists the
 * requests in the order they went out. Timers are faked before the operations under test start, so
 * that their limits run on the fake clock and several tests can stop just before and just after a
 * limit.
 */
import { Login } from '../models/credential.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { pause } from '../util/pause';
import { AppStateActions } from './app-state-actions.service';
import { basketAt, facadeWith, member, offline, refusal } from './facade-fixture';

const never = () => new Promise(() => undefined);

test('a request without a response blocks other changes for only half a minute', async () => {
  const asap = vi
    .fn()
    .mockImplementationOnce(never)
    .mockResolvedValue(basketAt(101, { timemode: 'asap' }));
  const { actions, now, sent, dispatch } = facadeWith({ asap, getBasket: never });
  dispatch('SET_BASKET', basketAt(101, { products: [{ id: 1 }] }));
  vi.useFakeTimers();
  const ended = vi.fn();
  actions.setAsap().catch(ended);
  // Queued behind `setAsap`, so its own 30 seconds begin when that fails, at 30,000 ms, and run
  // out at 60,000. It resolves even then: a rejection would make `await next` fail below.
  const next = actions.getBasket(true).then(ended);
  await vi.advanceTimersByTimeAsync(29_999);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 0 }));
  expect(sent).toEqual(['asap', 'getBasket']);
  expect(actions.isUpdatingBasket()).toBe(true);

  // The basket stays unchanged, and all operations end.
  await vi.advanceTimersByTimeAsync(30_000);
  await next;
  expect(now().basket?.id).toBe('b1');
  expect(actions.isUpdatingBasket()).toBe(false);
});

test.each<[string, (actions: AppStateActions) => Promise<unknown>]>([
  ['a change of the basket', (actions) => actions.setAsap()],
  ['an order', (actions) => actions.placeOrder(new SubmitPayment())],
])('a sign-in waits only some seconds for %s, and the next change for both', async (_, act) => {
  const basket = basketAt(101);
  const answers = { asap: never, multiplePayments: never, login: member(), getBasket: basket, deliveryMode: basket };
  const { actions, now, sent, dispatch } = facadeWith(answers);
  dispatch('SET_BASKET', basketAt(101, { products: [{ id: 1 }] }));
  vi.useFakeTimers();
  act(actions).catch(() => undefined);
  void actions.authenticate(new Login({}));
  // Queued last. At 3,000 ms the sign-in slips in while the first operation still waits, but this
  // change stays behind until that one ends too, at its limit of 30 seconds.
  void actions.makeCurbside();
  await vi.advanceTimersByTimeAsync(2_999);
  expect(sent).not.toContain('login');
  await vi.advanceTimersByTimeAsync(1);
  expect(sent).toContain('login');
  expect(now().authentication).toBeTruthy();
  expect(sent).not.toContain('deliveryMode');
});

test('the sign-in of another member waits for all changes of the basket', async () => {
  const { actions, sent, dispatch } = facadeWith({ asap: never, login: member() });
  dispatch('AUTHENTICATE', member({ email: 'ben@example.com' }));
  dispatch('SET_BASKET', basketAt(101));
  vi.useFakeTimers();
  actions.setAsap().catch(() => undefined);
  void actions.authenticate(new Login({}));
  // Far beyond the 3 seconds a guest's sign-in would wait, yet short of the 30 at which `asap` is
  // given up and the login would follow.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(sent).toEqual(['asap']);
});

test('a basket whose order has no response is not copied after a sign-in without a response', async () => {
  const lost = { multiplePayments: offline(), login: offline(), isSubmitted: never };
  const { actions, sent, dispatch } = facadeWith({ ...lost, getBasket: refusal(101), createBasket: basketAt(101) });
  dispatch('SET_BASKET', basketAt(101, { products: [{ id: 1 }] }));
  vi.useFakeTimers();
  void actions.placeOrder(new SubmitPayment());
  actions.authenticate(new Login({})).catch(() => undefined);
  // Enough for the limits of both operations, 30 seconds each, even one after the other. Otherwise
  // `getBasket` would stay queued, as nothing moves the clock after this.
  await vi.advanceTimersByTimeAsync(60_000);
  await actions.getBasket(true);
  expect(sent).toContain('login');
  expect(sent).not.toContain('createBasket');
});

test.each<[string, (actions: AppStateActions, itself: () => Promise<never>) => Promise<unknown>]>([
  ['assigning', (actions, itself) => actions.signInWith(itself)],
  ['sendOrder', (actions, itself) => actions.placeOrder(new SubmitPayment(), { send: itself })],
])('an operation that waits for itself is logged once, by its name: %s', async (name, waitFor) => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const { actions, dispatch } = facadeWith({ asap: basketAt(101) }, { loggerLevels: ['error'] });
  dispatch('SET_BASKET', basketAt(101, { products: [{ id: 1 }] }));
  vi.useFakeTimers();
  await actions.setAsap();
  // The callback uses `actions`, not the view that skips the queue, so `getBasket` waits for the
  // operation that awaits it. It never starts and thus has no timer of its own, which leaves one
  // message.
  void waitFor(actions, () => actions.getBasket() as Promise<never>);
  await vi.advanceTimersByTimeAsync(59_999);
  expect(log).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(log).toHaveBeenCalledOnce();
  expect(log.mock.lastCall![0]).toContain(`${name}()`);
});

test('a basket that is created during a sign-in is replaced by one of the member', async () => {
  const owners: unknown[] = [];
  const { actions, now } = facadeWith({
    login: member(),
    // The guest's basket takes 5 seconds, more than the 3 a sign-in waits, so the login happens in
    // between. The member's basket comes without delay.
    createBasket: async (_: unknown, user: unknown) => {
      owners.push(user);
      if (!user) await pause(5_000);
      return basketAt(101, { id: `b${owners.length}` });
    },
    getBasket: (basket: unknown) => basket,
  });
  vi.useFakeTimers();
  const created = actions.createBasket(101);
  void actions.authenticate(new Login({}));
  await vi.advanceTimersByTimeAsync(5_000);
  await created;
  expect(now().basket?.id).toBe('b2');
  expect(owners).toEqual([undefined, expect.objectContaining({ email: 'ann@example.com' })]);
});
