import { CognitoAuthInterceptor } from '../../core/api/cognito-auth.interceptor';
import { IdpInterceptor } from '../../core/api/idp.interceptor';
import { KountInterceptor } from '../../core/api/kount.interceptor';
import { PunchhAuthInterceptor } from '../../core/api/punchh-auth.interceptor';
import { PunchhDeviceHeadersInterceptor } from '../../core/api/punchh-device-headers.interceptor';
import { AheadInterceptor } from './ahead.interceptor';
import { AppCacheInterceptor } from './app-cache.interceptor';
import { PunchhCognitoHeadersInterceptor } from './punchh-cognito-headers.interceptor';

/**
 * What a request passes before the core's own eight interceptors, the innermost first: `GorvelCoreModule.forRoot` puts
 * each one that it is given in front of those before it, so the platform's token ends up outermost.
 */
export const OUTER_INTERCEPTORS = [
  AheadInterceptor,
  PunchhCognitoHeadersInterceptor,
  PunchhDeviceHeadersInterceptor,
  KountInterceptor,
  PunchhAuthInterceptor,
  CognitoAuthInterceptor,
  AppCacheInterceptor,
  IdpInterceptor,
];
