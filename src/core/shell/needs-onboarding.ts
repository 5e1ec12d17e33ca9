import { MobileAppSettings } from '../models/device-settings.model';
import { CoreEnvironment } from '../settings/core-environment';

/** Whether the first steps are still to come on this device, for brands that ask for them. */
export function needsOnboarding(device: MobileAppSettings | null | undefined): boolean {
  return !!CoreEnvironment.requireOnBoarding && !device?.onboardingComplete;
}
