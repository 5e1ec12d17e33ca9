import { Settings } from '../../core/settings/settings';
import { LOCAL_SETTINGS } from './local';

export const TARGET: Settings = {
  ...LOCAL_SETTINGS,
  gorvelEnv: 'kiosk',
  isMobileApp: false,
  isKiosk: true,
  kioskLocationId: 101,
  supportsHIM: true,
  useCustomKioskKeyboard: true,
  firebaseInitOptions: null,
};
