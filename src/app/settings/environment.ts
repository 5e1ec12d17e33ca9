import { buildEnvironment, switchApiHost } from '../../core/settings/build-environment';
import { Settings } from '../../core/settings/settings';
import { PRODUCTION_SETTINGS } from './production';
import target from './target.json';

/** Without a web site of its own, as on a developer's machine, sign-in comes back to the page that it left. */
const site: Settings = {
  cognitoRedirectUri: location.origin,
  cognitoCallbackRedirectUri: `${location.origin}/oauth/callback`,
};

/** The settings as the brand reads them, there from the moment the code loads. */
export const Environment = buildEnvironment({ ...PRODUCTION_SETTINGS, ...site, ...target });

switchApiHost(Environment);
