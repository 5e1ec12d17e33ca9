import { Settings } from '../../core/settings/settings';
import { HOSTING } from './local';

/** What makes a phone app. */
export const TARGET: Settings = {
  ...HOSTING.phone,
  isMobileApp: true,
};
