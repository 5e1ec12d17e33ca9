import { inject } from '@angular/core';
import { PlatformClient, PlatformMethod, PlatformRequest } from '../api/platform-client.service';
import { CoreEnvironment } from '../settings/core-environment';

export type AccountRequest = <T>(method: PlatformMethod, rest: string, request?: PlatformRequest) => Promise<T>;

/** For the clients of older accounts: a member changes there without a mark, so no read may join an earlier one. */
export function accountRequest(): AccountRequest {
  const platform = inject(PlatformClient);
  return (method, rest, request) =>
    platform.send(method, `${CoreEnvironment.apiBaseUrl}${rest}`, { ...request, joins: false });
}
