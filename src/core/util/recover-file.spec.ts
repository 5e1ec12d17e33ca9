import { expect, test } from 'vitest';
import { remedyFor } from './recover-file';

test.each([
  ['there is no connection', 0, {}, 'repeat'],
  ['the host fails', 503, {}, 'repeat'],
  ['the host has the file', 200, {}, 'reload'],
  ['a new release has other files', 404, {}, 'reload'],
  ['the guest has typed something', 200, { hasEntries: true }, 'ask'],
  ['an order is being placed', 404, { hasEntries: true, isBusy: true }, 'repeat'],
] as const)('when %s', (_, status, visit, remedy) => {
  expect(remedyFor(status, visit)).toBe(remedy);
});
