import { buildEnvironment, switchApiHost } from '../../core/settings/build-environment';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { Settings } from '../../core/settings/settings';
import { CompanyPages } from './company-pages';
import { HOSTING } from './local';
import { PRODUCTION_SETTINGS } from './production';
import { TARGET } from './target.web';

// The build puts other files in place of two of these: `deployment` for `local`, and the target that it is for. See angular.json.
const { platform, services } = HOSTING;
const hosting: Settings = Object.assign({}, platform, ...Object.values(services));

/** Outside sign-ins come back to the web site that they have left; only a phone app has to be told which one is its own. */
const site = TARGET.cognitoRedirectUri || location.origin;

/** The settings as the brand reads them, there from the moment the code loads. */
export const Environment = buildEnvironment({
  ...PRODUCTION_SETTINGS,
  ...hosting,
  ...TARGET,
  cognitoRedirectUri: site,
  cognitoCallbackRedirectUri: `${site}/oauth/callback`,
  giftCardLinkout: CompanyPages.giftCards ?? '',
});

switchApiHost(Environment);

/** Changes settings for the rest of this run. The core has a copy of its own, and must not ask another host than the brand. */
export function changeSettings(changed: Settings): void {
  Object.assign(Environment, changed);
  Object.assign(CoreEnvironment, changed);
}
