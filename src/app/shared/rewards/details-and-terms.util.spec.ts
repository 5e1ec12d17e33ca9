/*
 * Checks the two text helpers of the rewards with plain values, including missing and invalid
 * ones.
 */
import { parseDetailsAndTerms } from './details-and-terms.util';
import { formatDateMMDDYY } from './format-date-mmddyy.util';

// With a limit of 5, "Once a day." becomes "Once " and "a day."; a third part after "|" is
// dropped.
test.each([
  ['Free.|Once a day.|Never shown', 'Free.', '', 'Once ', 'a day.'],
  ['A large pie', 'A lar', 'ge pie', '[none]', ''],
  ['|Once', '', '', 'Once', ''],
  [null, '', '', '[none]', ''],
])('splits %o into details and terms, and cuts each', (text, details, detailsOverflow, terms, termsOverflow) => {
  const cut = parseDetailsAndTerms(text, { maxChars: 5, defaultTerms: '[none]' });
  expect(cut).toEqual({ details, detailsOverflow, terms, termsOverflow });
});

test('an offer without an expiration date has an empty text', () => {
  expect(['2026-03-01T12:00:00', null, undefined, 'soon'].map(formatDateMMDDYY)).toEqual(['03/01/26', '', '', '']);
});
