/*
 * Keeps the reject function of a step's promise, so that the test decides when the step ends and
 * can check the state before and after.
 */
import { Saving } from './saving';

test('ignores taps while a step runs, and shows a failure until the next attempt', async () => {
  const saving = new Saving();
  let refuse: (failure: unknown) => void = () => undefined;
  const first = saving.run(() => new Promise((_, reject) => (refuse = reject)));
  const second = vi.fn();
  // Resolves while the first step is still pending: a refused tap doesn't wait.
  expect(await saving.run(second)).toBe(false);
  expect(second).not.toHaveBeenCalled();
  expect(saving.isRunning()).toBe(true);

  refuse({ error: { num: 200, message: 'The restaurant is closed.' } });
  expect(await first).toBe(false);
  expect(saving.isRunning()).toBe(false);
  expect(saving.failure()).toBe('The restaurant is closed.');

  const third = saving.run(async () => undefined);
  // Checked before any `await`, because `run` clears the old failure as soon as it is called.
  expect(saving.failure()).toBeNull();
  expect(await third).toBe(true);
});
