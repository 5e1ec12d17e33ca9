import { buildEnvironment, switchApiHost } from '../../core/settings/build-environment';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { Settings } from '../../core/settings/settings';
import { CompanyPages } from './company-pages';
import { HOSTING } from './local';
import { PRODUCTION_SETTINGS } from './production';
import { TARGET } from './target.web';

// A build may replace two of these imports: `local` by `deployment`, and the target. See angular.json.
const { platform, services } = HOSTING;
const hosting: Settings = Object.assign({}, platform, ...Object.values(services));

/** Other services return the guest to this site after a sign-in. Only the phone app needs a setting for that. */
const site = TARGET.cognitoRedirectUri || location.origin;

/** The brand's settings, available as soon as the code is loaded. */
export const Environment = buildEnvironment({
  ...PRODUCTION_SETTINGS,
  ...hosting,
  ...TARGET,
  cognitoRedirectUri: site,
  cognitoCallbackRedirectUri: `${site}/oauth/callback`,
  giftCardLinkout: CompanyPages.giftCards ?? '',
});

switchApiHost(Environment);

/** For tests: changes settings, also in the core's copy. */
export function changeSettings(changed: Settings): void {
  Object.assign(Environment, changed);
  Object.assign(CoreEnvironment, changed);
}
