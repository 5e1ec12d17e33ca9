import { installNumberHelpers, toFixedNumber, toUSD } from './number';

test('rounds exact halves up, as functions and as methods', () => {
  expect([toFixedNumber(1.255, 2), toFixedNumber(-0.125, 2), toFixedNumber(1234.5678, 1)]).toEqual([
    1.25, -0.12, 1234.6,
  ]);
  expect([toUSD(2.675), toUSD(10.125), toUSD(0.1 + 0.2)]).toEqual([2.68, 10.13, 0.3]);
  installNumberHelpers();
  expect([(2.456).toUSD(), (7).toFixedNumber(0)]).toEqual([2.46, 7]);
});
