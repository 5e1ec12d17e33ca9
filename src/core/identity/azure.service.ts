import { Injectable } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { hostedQuery } from './hosted-query';

/** URLs of Azure AD B2C. Those in the settings already contain a query. */
@Injectable({ providedIn: 'root' })
export class AzureService {
  redirectUri(isSignUp = false): string {
    const { azureEndpoint, azureSignupEndpoint, azureRedirectUri } = CoreEnvironment;
    return withQuery(isSignUp ? azureSignupEndpoint : azureEndpoint, azureRedirectUri);
  }

  logout(): string {
    return withQuery(CoreEnvironment.azureLogoutEndpoint, CoreEnvironment.azureLogoutRedirectUri);
  }
}

function withQuery(page?: string | null, redirectUri?: string | null): string {
  return `${page}&${hostedQuery(CoreEnvironment.azureResponseType, CoreEnvironment.azureClientId, redirectUri)}`;
}
