import { HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { pathOf } from '../../core/api/api-address';
import { PunchhDeviceHeadersInterceptor } from '../../core/api/punchh-device-headers.interceptor';
import { Environment } from '../settings/environment';

/** Sends the phone's headers to the older identity service, too. */
@Injectable({ providedIn: 'root' })
export class PunchhCognitoHeadersInterceptor extends PunchhDeviceHeadersInterceptor {
  protected override concerns({ url }: HttpRequest<unknown>): boolean {
    return !!Environment.punchh && !!Environment.cognito && pathOf(url).includes('cognito');
  }
}
