import { Settings } from '../../core/settings/settings';
import { HOSTING } from './local';

/** What makes a kiosk. It belongs to nobody: it has no messages, and nothing is reported of a person. */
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
