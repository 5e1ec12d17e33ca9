import { PhoneFormatter } from './phone-formatter.service';

test.each([
  ['', undefined],
  ['937', '937'],
  ['9375', '(937) 5'],
  ['937555', '(937) 555'],
  ['9375550', '(937) 555 0'],
  ['1 937 555 0100', '(937) 555 0100'],
  ['937 055 0100', '(937) 550 100'],
  ['(937) 555 01009', '(937) 555 0100'],
])('formats "%s" as %s', (typed, expected) => expect(new PhoneFormatter().format(typed)).toBe(expected));
