import { CoreEnvironment } from '../settings/core-environment';
import { noAnswer } from '../util/within';
import { BaseModel, copyOf, ModelData } from './base.model';

type Cipher = typeof import('../util/passphrase-cipher');
let cipher: Cipher | undefined;

/**
 * Loads the cipher on demand, because most guests don't need it. `IdpInterceptor` waits for it before it emits a
 * response with a refresh token.
 */
export async function fetchTokenCipher(): Promise<Cipher> {
  try {
    return (cipher ??= await import('../util/passphrase-cipher'));
  } catch {
    throw noAnswer();
  }
}

/** Some responses use other names for the token and its expiry time. */
interface SentToken extends Pick<AuthToken, 'token' | 'expiresAt' | 'refreshToken' | 'ready'> {
  authToken: string;
  authExpiresAt: number;
}

/**
 * A sign-in token of the platform. The refresh token is encrypted, but its key is derived from `token` in the same
 * record. So treat the record as clear text: never log or show it, and delete it at sign-out.
 */
export class AuthToken extends BaseModel {
  token!: string;
  /** Milliseconds since 1970. */
  expiresAt!: number;
  refreshToken?: string;
  /** Whether `refreshToken` is encrypted. A copy must not encrypt it again. */
  ready?: boolean;

  constructor(data?: ModelData<AuthToken> | null) {
    super();
    const record = copyOf<SentToken>(data);
    record.token ||= record.authToken;
    record.expiresAt ||= record.authExpiresAt;
    if (record.refreshToken && !record.ready) {
      // Without the cipher, drop the refresh token, so that it isn't stored as clear text.
      record.refreshToken = cipher?.encryptWithPassphrase(record.refreshToken, passPhrase(record.token));
      record.ready = true;
    }
    this.initialize(record);
  }

  /** Whether the token has at most a minute left. */
  isExpiringSoon(): boolean {
    return Math.floor(Date.now() / 1000 + 60) >= this.expiresAt / 1000;
  }

  /** Returns the decrypted refresh token; `undefined` if there is none or it can't be decrypted. */
  async getRefreshToken(): Promise<string | undefined> {
    if (!this.token || !this.refreshToken) return undefined;
    const { decryptWithPassphrase } = await fetchTokenCipher();
    return decryptWithPassphrase(this.refreshToken, passPhrase(this.token));
  }
}

function passPhrase(token: string | undefined): string {
  return (token ?? '').replace(/[^A-Za-z]/g, '');
}

const OAUTH_FIELDS = [
  'access_token',
  'refresh_token',
  'created_at',
  'expires_in',
  'expires_at',
  'scope',
  'token_type',
] as const;

/** A session's token with OAuth's field names. Before version 5 of the platform, another service issued it. */
export class OAuthToken extends AuthToken {
  access_token: string | null = null;
  refresh_token: string | null = null;
  /** Seconds, like the next two. */
  created_at = 0;
  expires_in = 0;
  expires_at = 0;
  scope: string | null = null;
  token_type: string | null = null;

  constructor(data?: ModelData<OAuthToken> | null) {
    super(data);
    const sent = { ...data } as Partial<OAuthToken>;
    // With version 5, only a session of the older sign-in has an OAuth refresh token. Keep its OAuth fields, because
    // the app exchanges them for a platform token.
    if (CoreEnvironment.supportsAPIv5 && !sent.refresh_token) this.mirrorPlatformToken(sent);
    else this.readOAuthFields(sent);
    Reflect.deleteProperty(this, 'loyaltyProfile');
    Reflect.deleteProperty(this, 'idpProfile');
  }

  /** Copies the platform's token to the OAuth fields. */
  private mirrorPlatformToken(sent: Partial<OAuthToken>): void {
    this.access_token = this.token || sent.access_token || null;
    this.expires_at = Math.floor((this.expiresAt || 0) / 1000);
  }

  private readOAuthFields(sent: Partial<OAuthToken>): void {
    this.initialize(Object.fromEntries(OAUTH_FIELDS.filter((field) => field in sent).map((key) => [key, sent[key]])));
    this.access_token ||= this.token || null;
    if (this.created_at && this.expires_in) this.expires_at = this.created_at + this.expires_in;
    else if (this.expires_in) this.expires_at ||= Math.floor(Date.now() / 1000) + this.expires_in;
  }
}
