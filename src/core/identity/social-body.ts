interface Person {
  external_source?: string;
  external_source_id?: string;
  authorization_code?: string;
  first_name?: string;
  last_name?: string;
}

type Source = Record<string, string | null | undefined>;

/**
 * Converts a sign-in with another service to the platform's request. Services and screens use different field names,
 * and Sign in with Apple nests them in `user` and `state`, a JSON string.
 */
export function socialBody(social: object, phone?: string | null): Record<string, unknown> {
  const data = social as Source & { emailOptIn?: boolean };
  const person = (social as { user?: Person }).user;
  const provider = person?.external_source_id ? person.external_source || 'apple' : data['provider'];
  return {
    provider: provider?.toLowerCase(),
    providerToken: first(data['providertoken'], person?.authorization_code),
    providerUserId: first(data['provideruserid'], person?.external_source_id),
    phone: first(data['phone'], data['contactnumber'], phone),
    firstName: first(data['firstname'], data['firstName'], person?.first_name),
    lastName: first(data['lastname'], data['lastName'], person?.last_name),
    email: first(data['email'], data['emailaddress'], data['emailAddress']),
    emailOptIn: data.emailOptIn ?? undefined,
    signupChannel: first(data['signupChannel']),
    redirectUri: first(data['redirectUri'], data['redirect_uri'], returnAddress(data['state'])),
  };
}

/** Returns the first non-empty value. `undefined` is not sent. */
function first(...values: (string | null | undefined)[]): string | undefined {
  return values.find((value) => value) ?? undefined;
}

function returnAddress(state: string | null | undefined): string | undefined {
  try {
    return JSON.parse(state ?? '{}')?.redirect_uri;
  } catch {
    return undefined;
  }
}
