/*
 * Fits a sign-in to the configured `ssoProvider`, which is read anew at each call. A
 * `PunchhSignUp` or `Login` becomes the login class of that provider; what no branch matches goes
 * back as the same object, not a copy.
 */
import { CognitoLogin, Login, PunchhLogin, PunchhSignUp, SessionMLogin } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';

/** Converts e-mail address and password to the identity provider's format. Returns other credentials unchanged. */
export function providerCredentials(credentials: object, challenge?: string | null): object {
  const provider = CoreEnvironment.ssoProvider;
  if (credentials instanceof PunchhSignUp && provider === SsoProviderType.PUNCHH) {
    return new PunchhLogin({ email: credentials.user.email, password: credentials.user.password });
  }
  if (!(credentials instanceof Login)) return credentials;
  const { login: email, password } = credentials;
  switch (provider) {
    case SsoProviderType.SESSIONM:
      return new SessionMLogin({ email, password });
    case SsoProviderType.PUNCHH:
      return new PunchhLogin({ email, password });
    case SsoProviderType.COGNITO:
      // A missing challenge becomes `null`, but an empty string stays, because `??` replaces just
      // `null` and `undefined`.
      return new CognitoLogin({ email, password, response: challenge ?? null });
    default:
      return credentials;
  }
}
