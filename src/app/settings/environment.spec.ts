import { Environment } from './environment';
import { PRODUCTION_SETTINGS } from './production';

test('the app keeps all production settings, in their order', () => {
  const keys = Object.keys(PRODUCTION_SETTINGS);
  expect(Object.keys(Environment).slice(0, keys.length)).toEqual(keys);
});
