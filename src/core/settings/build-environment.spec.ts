import { buildEnvironment, switchApiHost } from './build-environment';

describe('buildEnvironment', () => {
  test.each([
    [null, {}],
    ['{"apiBaseUrl":"https://other"}', { apiBaseUrl: 'https://other' }],
    ['not JSON', {}],
    ['["a list"]', {}],
  ])('reads %s from the debug view without applying it', (stored, environmentOverrides) => {
    if (stored) sessionStorage.setItem('environment', stored);
    expect(buildEnvironment({ apiBaseUrl: 'https://own' })).toEqual({
      apiBaseUrl: 'https://own',
      environmentOverrides,
    });
  });
});

test.each([
  ['order.example.com', false, 'https://order.example.com/api'],
  ['www.example.com', false, 'https://gorvel-prod.example.com/api'],
  ['order.example.com', true, 'https://gorvel-prod.example.com/api'],
])('on %s (phone app: %s) the platform is %s', (host, isMobileApp, expected) => {
  const settings = { isMobileApp, apiBaseUrl: 'https://gorvel-prod.example.com/api' };
  switchApiHost(settings, host);
  expect(settings.apiBaseUrl).toBe(expected);
});
