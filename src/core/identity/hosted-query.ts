/** What the sign-in page of an outside service wants to know of the app that sends its visitors there. */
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
