import { Settings } from './settings';

/** Returns the settings of this run. Adds the debug view's values in a separate field, without applying them. */
export function buildEnvironment(settings: Settings): Settings {
  return { ...settings, environmentOverrides: storedOverrides() };
}

function storedOverrides(): Record<string, unknown> {
  try {
    const stored: unknown = JSON.parse(sessionStorage.getItem('environment') ?? '{}');
    return typeof stored === 'object' && stored && !Array.isArray(stored) ? { ...stored } : {};
  } catch {
    return {};
  }
}

/** On a site "order.…", replaces "gorvel-prod." in the platform's URL by "order.", so that both share cookies. */
export function switchApiHost(settings: Settings, host = location.hostname): void {
  if (settings.isMobileApp || !host.includes('order.')) return;
  settings.apiBaseUrl = settings.apiBaseUrl?.replace('gorvel-prod.', 'order.');
}
