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
