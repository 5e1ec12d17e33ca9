/** The query for the sign-in page of an external service. */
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
