import { legalLinks } from './legal-links';

test('the brand has each page that its members agree to', () => {
  const { californiaPrivacy, ...links } = legalLinks();
  expect(Object.values(links)).toEqual(Object.values(links).filter((address) => URL.canParse(address ?? '')));
  expect(californiaPrivacy).toBeUndefined();
});
