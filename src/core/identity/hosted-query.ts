/** The query for a page of an external identity service. */
export function hostedQuery(
  responseType?: string | null,
  clientId?: string | null,
  redirectUri?: string | null,
): URLSearchParams {
  return new URLSearchParams({
    response_type: responseType ?? '',
    client_id: clientId ?? '',
    redirect_uri: redirectUri ?? '',
  });
}

/** Returns the URL of a sign-in page that always asks for the credentials. The service sends `host` back as `state`. */
export function freshSignInPage(page: string | null | undefined, query: URLSearchParams, host: string): string {
  query.set('sso', 'true');
  query.set('force_logout', 'true');
  if (host) query.set('state', host);
  return `${page}?${query}`;
}
