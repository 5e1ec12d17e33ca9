import { Settings } from '../../core/settings/settings';
import { HOSTING } from './local';

/** The kiosk's settings: without messages and reports about members, because many guests use a kiosk. */
export const TARGET: Settings = {
  ...HOSTING.kiosk,
  gorvelEnv: 'kiosk',
  isMobileApp: false,
  isKiosk: true,
  supportsHIM: true,
  useCustomKioskKeyboard: true,
  firebaseInitOptions: null,
  mParticleKeyWeb: '',
  brazeWebApiKey: '',
};
