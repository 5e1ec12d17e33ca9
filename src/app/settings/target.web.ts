import { Settings } from '../../core/settings/settings';

/** What makes a web site of the app. The builds for phone and kiosk put a file of their own in this one's place. */
export const TARGET: Settings = {
  gorvelEnv: 'web',
  isMobileApp: false,
};
