import { FormControl } from '@angular/forms';
import { MaxAggregateQuantityDisabledPipe } from './max-aggregate-quantity-disabled.pipe';

test.each([
  [3, [1, 2], true],
  [3, [1, 1], false],
  [0, [1, 2], false],
  [3, [], false],
])('whether the maximum %i is reached with %j: %s', (maxaggregatequantity, quantities, expected) => {
  const siblings = quantities.map((quantity) => ({ quantity }));
  expect(new MaxAggregateQuantityDisabledPipe().transform(new FormControl({ maxaggregatequantity }), siblings)).toBe(
    expected,
  );
});
