/*
 * Takes one adder through a failed call, its retry and a fresh call, to show that its count
 * survives only the failure.
 */
import { repeatedAdd } from './repeated-add';

test('adds exactly two lines, even after a failure', async () => {
  const answers = [true, false, true, true, true];
  let lines = 0;
  const addToBag = async () => {
    if (!answers.shift()) throw new Error('offline');
    lines++;
    return undefined;
  };
  const add = repeatedAdd();
  await expect(add({ addToBag }, 2)).rejects.toThrow('offline');
  await add({ addToBag }, 2);
  expect(lines).toBe(2);
  await add({ addToBag }, 2);
  expect(lines).toBe(4);
});
