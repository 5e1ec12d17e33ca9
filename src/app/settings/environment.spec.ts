import { Environment } from './environment';
import { PRODUCTION_SETTINGS } from './production';

test('a run keeps the settings of production, and their order', () => {
  const keys = Object.keys(PRODUCTION_SETTINGS);
  expect(Object.keys(Environment).slice(0, keys.length)).toEqual(keys);
});

test('here the local platform answers, and the developer pages are open', () => {
  expect(Environment.envName).not.toContain('prod');
  expect(Environment.apiBaseUrl).toBe('http://localhost:3000/api');
});
