import { isInLoyaltyArea } from './loyalty-area';

const list = ['45402'];
const member = { zipCode: '45402' };
const elsewhere = { zip: '60601' };

test.each([
  ['without a list', null, [{ zipCode: null }, elsewhere], true],
  ['a member of the area', list, [member], true],
  ['a member of the area, but with a restaurant elsewhere', list, [member, elsewhere], false],
  ['a member without a zip code', list, [{ zipCode: null }], false],
  ['a guest with a restaurant elsewhere', list, [null, elsewhere], false],
  ['a guest who has not chosen yet', list, [null, undefined], true],
])('%s', (_, zipCodes, places, expected) => expect(isInLoyaltyArea(zipCodes, ...places)).toBe(expected));
