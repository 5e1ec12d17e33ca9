import { Settings } from '../../core/settings/settings';
import { Environment } from './environment';

export type ApiTier = 'dev' | 'staging' | 'prod';
type ApiAddresses = Pick<Settings, 'apiBaseUrl' | 'mobileApiBaseUrl'>;

/**
 * The platform's tiers. Production has the addresses with which the run began; those of the other two belong to the
 * deployment, which enters them here. A tier without an address can't be chosen.
 */
export const API_TIERS: Record<ApiTier, ApiAddresses> = {
  dev: { apiBaseUrl: '', mobileApiBaseUrl: '' },
  staging: { apiBaseUrl: '', mobileApiBaseUrl: '' },
  prod: { apiBaseUrl: Environment.apiBaseUrl, mobileApiBaseUrl: Environment.mobileApiBaseUrl },
};

export function tierAddress(tier: ApiTier): string | undefined {
  const { apiBaseUrl, mobileApiBaseUrl } = API_TIERS[tier];
  return Environment.isMobileApp ? mobileApiBaseUrl : apiBaseUrl;
}
