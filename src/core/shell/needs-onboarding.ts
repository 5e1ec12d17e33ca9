import { MobileAppSettings } from '../models/device-settings.model';
import { CoreEnvironment } from '../settings/core-environment';

/** Whether this device must still show the introduction, if the brand has one. */
export function needsOnboarding(device: MobileAppSettings | null | undefined): boolean {
  return !!CoreEnvironment.requireOnBoarding && !device?.onboardingComplete;
}
