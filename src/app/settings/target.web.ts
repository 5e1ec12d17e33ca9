import { Settings } from '../../core/settings/settings';
import { LOCAL_SETTINGS } from './local';

export const TARGET: Settings = {
  ...LOCAL_SETTINGS,
  gorvelEnv: 'web',
  isMobileApp: false,
  firebaseInitOptions: { apiKey: 'local' },
  firebaseModulesUrl: 'http://localhost:3000/stub/',
  merchantIdentifier: 'merchant.local',
  mParticleKeyWeb: 'local',
  mParticleScriptUrl: 'http://localhost:3000/stub/customer-data.js',
  brazeWebApiKey: '00000000-0000-4000-8000-000000000000',
  brazeBaseUrl: 'http://localhost:3000/stub/cards',
};
