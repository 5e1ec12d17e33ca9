import { Environment } from './environment';
import { PRODUCTION_SETTINGS } from './production';
import { TARGET as kiosk } from './target.kiosk';
import { TARGET as phone } from './target.phone';
import { TARGET as web } from './target.web';

test('a run keeps the settings of production, and their order', () => {
  const keys = Object.keys(PRODUCTION_SETTINGS);
  expect(Object.keys(Environment).slice(0, keys.length)).toEqual(keys);
});

test.each(Object.entries({ web, phone, kiosk }))('the local %s run opens the developer pages', (_, target) => {
  expect(target.envName).not.toContain('prod');
  expect(target.apiBaseUrl).toBe('http://localhost:3000/api');
});
