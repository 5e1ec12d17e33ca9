import { Environment } from './environment';
import { ApiAddresses } from './hosting';
import { HOSTING } from './local';

export type ApiTier = 'dev' | 'staging' | 'prod';

/** The platform's tiers. Production has the addresses with which the run began. A tier without an address can't be chosen. */
export const API_TIERS: Record<ApiTier, ApiAddresses | null> = {
  ...HOSTING.tiers,
  prod: addressesOf(Environment),
};

export function tierAddress(tier: ApiTier): string | undefined {
  const addresses = API_TIERS[tier];
  return Environment.isMobileApp ? addresses?.mobileApiBaseUrl : addresses?.apiBaseUrl;
}

/** The phone app mostly has the address of the web site. */
function addressesOf({ apiBaseUrl = '', mobileApiBaseUrl }: typeof Environment): ApiAddresses {
  return { apiBaseUrl, mobileApiBaseUrl: mobileApiBaseUrl || apiBaseUrl };
}
