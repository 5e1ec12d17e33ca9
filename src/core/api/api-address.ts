import { CoreEnvironment } from '../settings/core-environment';

/**
 * The address of a request, parsed; one relative to the page is read against the page. Automated tests write "undefined"
 * where the platform's address belongs.
 */
export function addressOf(url: string): URL {
  const { automation, apiBaseUrl } = CoreEnvironment;
  return new URL(automation ? url.replace('undefined', apiBaseUrl ?? '') : url, document.baseURI);
}

export function apiAddress(): URL {
  return addressOf(CoreEnvironment.apiBaseUrl ?? '');
}

/** The platform's address without its "/api"; a host name may begin with that text too. */
export function apiRoot(): string {
  return (CoreEnvironment.apiBaseUrl ?? '').replace(/\/api(?=\/|$)/, '');
}

export function isApiHost(url: string): boolean {
  return addressOf(url).host === apiAddress().host;
}

export function pathOf(url: string): string {
  return addressOf(url).pathname;
}

/** The phone's own HTTP client takes the place of the web view's. */
export function usesNativeHttp(): boolean {
  return !!CoreEnvironment.isMobileApp && !!CoreEnvironment.enableNativeHTTP;
}
