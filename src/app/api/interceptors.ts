import { CognitoAuthInterceptor } from '../../core/api/cognito-auth.interceptor';
import { IdpInterceptor } from '../../core/api/idp.interceptor';
import { KountInterceptor } from '../../core/api/kount.interceptor';
import { PunchhAuthInterceptor } from '../../core/api/punchh-auth.interceptor';
import { PunchhDeviceHeadersInterceptor } from '../../core/api/punchh-device-headers.interceptor';
import { EarlyResponseInterceptor } from './early-response.interceptor';
import { AppCacheInterceptor } from './app-cache.interceptor';
import { PunchhCognitoHeadersInterceptor } from './punchh-cognito-headers.interceptor';

/**
 * Interceptors that run before those of the core. `GorvelCoreModule.forRoot` reverses the list, so the last one, with
 * the platform's token, runs first.
 */
export const OUTER_INTERCEPTORS = [
  EarlyResponseInterceptor,
  PunchhCognitoHeadersInterceptor,
  PunchhDeviceHeadersInterceptor,
  KountInterceptor,
  PunchhAuthInterceptor,
  CognitoAuthInterceptor,
  AppCacheInterceptor,
  IdpInterceptor,
];
