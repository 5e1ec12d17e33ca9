import { Injectable } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { hostedQuery } from './hosted-query';

/** URLs for the sign-in with Thanx. */
@Injectable({ providedIn: 'root' })
export class ThanxService {
  redirectUri(): string {
    const { thanxEndpoint, thanxResponseType, thanxClientId, thanxRedirectUri } = CoreEnvironment;
    return `${thanxEndpoint}?${hostedQuery(thanxResponseType, thanxClientId, thanxRedirectUri)}`;
  }

  callbackUri({ code }: { code: string }): string {
    return `${CoreEnvironment.thanxRedirectUri}?${new URLSearchParams({ code })}`;
  }
}
