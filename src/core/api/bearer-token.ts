import { HttpRequest } from '@angular/common/http';

/** Statuses that mean a refused token, if the request renews a token or loads the member's profile. */
export const TOKEN_REFUSED = [400, 401, 403];

/** Adds the token, if any. The platform would refuse an empty one, and the member would be signed out. */
export function withBearer(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  const setHeaders: Record<string, string> = { 'Content-Type': 'application/json' };
  if (token) setHeaders['Authorization'] = `Bearer ${token}`;
  return request.clone({ setHeaders });
}
