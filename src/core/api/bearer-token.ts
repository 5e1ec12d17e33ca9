import { HttpRequest } from '@angular/common/http';

/** Statuses by which the platform refuses a token. Any other failure says nothing about the member. */
export const TOKEN_REFUSED = [400, 401, 403];

/** Without a token there is no header: the platform would refuse it, and that would end the sign-in. */
export function withBearer(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  const setHeaders: Record<string, string> = { 'Content-Type': 'application/json' };
  if (token) setHeaders['Authorization'] = `Bearer ${token}`;
  return request.clone({ setHeaders });
}
