import { compareVersions } from './compare-versions';

test.each([
  ['1.2', '<', '1.10', true],
  ['2.0', '==', '2', true],
  ['1.2.3', '>', '1.2', true],
  ['1.2.3', '<=', '1.2', false],
  ['1.9.9', '>=', '2.0.0', false],
  ['1.beta', '!=', '1', false],
  ['1.0', '~', '1.0', false],
])('%s %s %s: %s', (a, operator, b, expected) => {
  expect(compareVersions(a, operator, b)).toBe(expected);
});
