import { Settings } from '../../core/settings/settings';
import { LOCAL_SETTINGS } from './local';

export const TARGET: Settings = {
  ...LOCAL_SETTINGS,
  iosAppLink: 'http://localhost:3000/demo/outside',
  androidAppLink: 'http://localhost:3000/demo/outside',
  firebaseInitOptions: null,
  merchantIdentifier: 'merchant.local',
  mParticleKey: 'local',
  mParticleKeyWeb: 'local',
  mParticleScriptUrl: 'http://localhost:3000/stub/customer-data.js',
  brazeWebApiKey: '00000000-0000-4000-8000-000000000000',
  brazeBaseUrl: 'http://localhost:3000/stub/cards',
};
