/*
 * Checks that `parseOfferMetadata` fills in absent texts and lists, and returns `null` for
 * whatever isn't a JSON object.
 */
import { parseOfferMetadata } from './offer-metadata';

// `toEqual` ignores `undefined` properties, so rows without `type` still match. In the "reward"
// row, "1502" becomes a number, and the `null` list becomes 0, which is filtered out.
test.each([
  ['{"key":"bogo","keyword":"twin-sandwich"}', { key: 'bogo', keyword: 'twin-sandwich', applicable_products: [] }],
  ['{"keyword":42}', { key: '', keyword: '42', applicable_products: [] }],
  [
    '{"key":"reward","keyword":"fries","type":"purchased","applicable_products":{"any":[1501,"1502"],"more":null}}',
    { key: 'reward', keyword: 'fries', type: 'purchased', applicable_products: [1501, 1502] },
  ],
  ['{"key":{},"applicable_products":"1501"}', { key: '', keyword: '', applicable_products: expect.any(Array) }],
  ['{"key":"bogo"', null],
  ['[1]', null],
  ['null', null],
  ['', null],
  [null, null],
  [undefined, null],
])('%s', (text, offer) => expect(parseOfferMetadata(text)).toEqual(offer));
