import { HttpRequest } from '@angular/common/http';

export function withBearer(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  return request.clone({ setHeaders: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` } });
}
