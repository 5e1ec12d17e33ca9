import { Settings } from '../../core/settings/settings';

/** What every run on a developer's machine changes: the local platform plays all outside services. */
export const LOCAL_SETTINGS: Settings = {
  envName: 'local',
  apiBaseUrl: 'http://localhost:3000/api',
  cloudflareTurnstileSiteKey: 'local-challenge-site-key',
  challengeScriptUrl: 'http://localhost:3000/stub/challenge.js',
  pciProxyJs: 'http://localhost:3000/stub/card-fields.js',
  pciProxyMerchantId: '1100000000',
  oloCheckoutJs: 'http://localhost:3000/stub/checkout-frame.js',
  oloCheckoutBrandAccessId: 'local',
  giftCardLinkout: 'http://localhost:3000/demo/outside',
  mapboxVersionUrlJs: 'http://localhost:3000/stub/map.js',
  mapboxVersionUrlCss: 'http://localhost:3000/stub/map.css',
  mapboxStyleUrl: 'http://localhost:3000/stub/map-style.json',
  mapboxAccessToken: 'local',
  kountDeviceIdUrl: 'http://localhost:3000/stub/device-data?s=',
  tagManagerIds: ['GTM-LOCAL'],
  tagManagerScriptUrl: 'http://localhost:3000/stub/tag-manager.js',
  smgFeedbackUrl: 'http://localhost:3000/stub/feedback.js',
};
