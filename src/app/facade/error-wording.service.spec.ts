import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../../core/facade/facade-fixture';
import { RefusalNumber } from '../../core/util/ordering-failure';
import { Environment } from '../settings/environment';
import { ErrorWordingService } from './error-wording.service';

test.each([
  [205, 'See https://pay.example.com', /^Credit Card Declined: CVV not recognized/],
  [204, 'See HTTPS://pay.example.com', /^It's not you, it's us/],
  [204, 'No.', /^No\.$/],
  [null, 'No.', /^No\.$/],
  [undefined, undefined, /^$/],
  [211, "Mac $& Cheese isn't sold.", /^We're sorry, Mac \$& Cheese isn't sold\. Please select another delicious item/],
  [211, null, /^We're sorry, An item is currently unavailable\. Please/],
  [212, 'Pancakes are sold out. Choose another time.', /^We're sorry, Pancakes are sold out\. Please select a new/],
  [212, '', /^We're sorry, An item is currently unavailable\. Please/],
  [200, 'The items for this offer are missing.', /^Oops!/],
  [200, 'only orders above $10.00', /^Oops!/],
  [200, 'Only orders above $10.00. Your credit card has expired', /^A minimum order of \$10/],
  [200, 'Your credit card has expired (1/20)', /^Your credit card has expired \(1\/20\)$/],
])('%s "%s"', (num, message, text) => {
  facadeWith();
  expect(TestBed.inject(ErrorWordingService).getErrorMessage(num, message)).toMatch(text);
});

test('a kiosk sends guests to the counter so that the kitchen starts, and members only for their number', () => {
  const { dispatch } = facadeWith();
  const wording = TestBed.inject(ErrorWordingService);
  expect(wording.getErrorMessage(209)).toContain('check your email');
  Environment.isKiosk = true;
  expect(wording.getErrorMessage(209)).toContain('so that the kitchen can begin');
  expect(wording.getErrorMessage(RefusalNumber.OrderFound, 'Open the link.')).toContain('at the counter');
  dispatch('AUTHENTICATE', member());
  expect(wording.getErrorMessage(209)).toMatch(/at the counter\.$/);
});
