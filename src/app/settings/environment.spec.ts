import { Environment } from './environment';
import { PRODUCTION_SETTINGS } from './production';

test('a run keeps the settings of production, and their order', () => {
  const keys = Object.keys(PRODUCTION_SETTINGS);
  expect(Object.keys(Environment).slice(0, keys.length)).toEqual(keys);
});
