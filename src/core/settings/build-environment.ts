import { Settings } from './settings';

/** The settings of this run, with what the debug view stored attached beside them, not merged in. */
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

/** The ordering web site reaches the platform through its own name, so that both share cookies. */
export function switchApiHost(settings: Settings, host = location.hostname): void {
  if (settings.isMobileApp || !host.includes('order.')) return;
  settings.apiBaseUrl = settings.apiBaseUrl?.replace('gorvel-prod.', 'order.');
}
