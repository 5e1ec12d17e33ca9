import { basketAt, facadeWith } from './facade-fixture';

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
