import { CoreEnvironment } from '../settings/core-environment';

/**
 * Parses a request's URL, which may be relative to the page. With the setting `automation`, replaces "undefined" in it
 * by the platform's URL.
 */
export function addressOf(url: string): URL {
  const { automation, apiBaseUrl } = CoreEnvironment;
  return new URL(automation ? url.replace('undefined', apiBaseUrl ?? '') : url, document.baseURI);
}

export function apiAddress(): URL {
  return addressOf(CoreEnvironment.apiBaseUrl ?? '');
}

/** The platform's URL without its path "/api". A host name such as "api.example" stays as it is. */
export function apiRoot(): string {
  return (CoreEnvironment.apiBaseUrl ?? '').replace(/\/api(?=\/|$)/, '');
}

export function isApiHost(url: string): boolean {
  return addressOf(url).host === apiAddress().host;
}

export function pathOf(url: string): string {
  return addressOf(url).pathname;
}

/** Whether the phone's native HTTP client sends the requests to servers, not the web view. */
export function usesNativeHttp(): boolean {
  return !!CoreEnvironment.isMobileApp && !!CoreEnvironment.enableNativeHTTP;
}
