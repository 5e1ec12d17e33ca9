import { inject } from '@angular/core';
import { PlatformClient, PlatformMethod, PlatformRequest } from '../api/platform-client.service';
import { CoreEnvironment } from '../settings/core-environment';

export type AccountRequest = <T>(method: PlatformMethod, rest: string, request?: PlatformRequest) => Promise<T>;

/** Returns the request function for older accounts. Reads aren't shared, because the response may be outdated. */
export function accountRequest(): AccountRequest {
  const platform = inject(PlatformClient);
  return (method, rest, request) =>
    platform.send(method, `${CoreEnvironment.apiBaseUrl}${rest}`, { ...request, joins: false });
}
