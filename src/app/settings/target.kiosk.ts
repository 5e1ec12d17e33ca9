import { Settings } from '../../core/settings/settings';
import { HOSTING } from './local';

/** The kiosk's settings. A kiosk doesn't use Firebase, mParticle or Braze. */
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
