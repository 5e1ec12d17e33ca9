import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { AuthToken, OAuthToken, fetchTokenCipher } from './auth-token.model';

beforeAll(fetchTokenCipher);

test.each(['tk9a', '12345'])(
  'the refresh token of "%s" is restored from storage and encrypted only once',
  async (authToken) => {
    const answer = { authToken, authExpiresAt: 1798761600000, refreshToken: 'rf-7c' };
    const token = new AuthToken(answer);
    expect(answer.refreshToken).toBe('rf-7c');
    expect(token).toMatchObject({ token: authToken, expiresAt: 1798761600000, ready: true });
    expect(token.refreshToken).not.toContain('rf-7c');

    const restored = new AuthToken(JSON.parse(JSON.stringify(token)));
    expect(restored).toEqual(token);
    expect(await restored.getRefreshToken()).toBe('rf-7c');
    // By chance, the wrong key can return a text, but not this one.
    expect(await new AuthToken({ ...token, token: 'another' }).getRefreshToken()).not.toBe('rf-7c');
    expect(await new AuthToken({ token: authToken }).getRefreshToken()).toBeUndefined();
  },
);

test('with version 5 of the platform, the OAuth fields contain its token', async () => {
  CoreEnvironment.supportsAPIv5 = true;
  const sent = { token: 'tk9a', expiresAt: 1798761600999, refreshToken: 'rf-7c', idpProfile: {} };
  const token = new OAuthToken(sent);
  expect(token).toMatchObject({ access_token: 'tk9a', expires_at: 1798761600, refresh_token: null });
  expect(await token.getRefreshToken()).toBe('rf-7c');
  expect(token).not.toHaveProperty('idpProfile');
  expect(new OAuthToken(token)).toEqual(token);

  const older = { token: 'olo', access_token: 'at', refresh_token: 'rt', expires_at: 4600 };
  expect(new OAuthToken(older)).toMatchObject(older);
});

test('before version 5, an OAuth token computes its expiry', () => {
  vi.useFakeTimers({ now: 10_500 });
  expect(new OAuthToken({ token: 'a', created_at: 1000, expires_in: 3600 })).toMatchObject({
    access_token: 'a',
    expires_at: 4600,
  });
  const token = new OAuthToken({ access_token: 'b', expires_in: 3600, refreshToken: 'rf-7c' });
  expect(token).toMatchObject({ access_token: 'b', expires_at: 3610, ready: true });
  vi.setSystemTime(99_000);
  expect(new OAuthToken(token)).toEqual(token);
});
