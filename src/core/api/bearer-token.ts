import { HttpRequest } from '@angular/common/http';

/** Statuses by which the platform refuses a token. Any other failure says nothing about the member. */
export const TOKEN_REFUSED = [400, 401, 403];

export function withBearer(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  return request.clone({ setHeaders: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` } });
}
