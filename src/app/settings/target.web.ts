import { Settings } from '../../core/settings/settings';

/** The web site's settings. The builds for phone and kiosk replace this file. */
export const TARGET: Settings = {
  gorvelEnv: 'web',
  isMobileApp: false,
};
