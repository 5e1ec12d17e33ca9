import { Environment } from './environment';
import { ApiAddresses } from './hosting';
import { HOSTING } from './local';

export type ApiTier = 'dev' | 'staging' | 'prod';

/** The platform's tiers. `prod` has the URLs with which the app started. A tier without URLs can't be selected. */
export const API_TIERS: Record<ApiTier, ApiAddresses | null> = {
  ...HOSTING.tiers,
  prod: addressesOf(Environment),
};

export function tierAddress(tier: ApiTier): string | undefined {
  const addresses = API_TIERS[tier];
  return Environment.isMobileApp ? addresses?.mobileApiBaseUrl : addresses?.apiBaseUrl;
}

/** Without a URL of its own, the phone app uses that of the web site. */
function addressesOf({ apiBaseUrl = '', mobileApiBaseUrl }: typeof Environment): ApiAddresses {
  return { apiBaseUrl, mobileApiBaseUrl: mobileApiBaseUrl || apiBaseUrl };
}
