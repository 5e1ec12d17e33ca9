import { buildEnvironment, switchApiHost } from '../../core/settings/build-environment';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { Settings } from '../../core/settings/settings';
import { OutsideSites } from './outside-sites';
import { PRODUCTION_SETTINGS } from './production';
import { TARGET } from './target';

/** Without a web site of its own, as on a developer's machine, sign-in comes back to the page that it left. */
const site: Settings = {
  cognitoRedirectUri: location.origin,
  cognitoCallbackRedirectUri: `${location.origin}/oauth/callback`,
  guestRelationsLink: OutsideSites.guestRelations,
};

/** The settings as the brand reads them, there from the moment the code loads. */
export const Environment = buildEnvironment({ ...PRODUCTION_SETTINGS, ...site, ...TARGET });

switchApiHost(Environment);

/** Changes settings for the rest of this run. The core has a copy of its own, and must not ask another host than the brand. */
export function changeSettings(changed: Settings): void {
  Object.assign(Environment, changed);
  Object.assign(CoreEnvironment, changed);
}
