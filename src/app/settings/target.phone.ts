import { Settings } from '../../core/settings/settings';
import { HOSTING } from './local';

/** The phone app's settings. */
export const TARGET: Settings = {
  ...HOSTING.phone,
  isMobileApp: true,
};
