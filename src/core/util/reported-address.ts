import { isSecret } from './secrets';

/** Whether a parameter of a URL is secret, including the `code` and `state` of sign-in services. */
const isPrivate = (parameter: string) => isSecret(parameter) || ['code', 'state'].includes(parameter.toLowerCase());

/** Returns the page's URL for external services, without its fragment and secret parameters. */
export function reportedAddress(address = location.href): string {
  const url = new URL(address);
  for (const name of [...url.searchParams.keys()]) if (isPrivate(name)) url.searchParams.delete(name);
  url.hash = '';
  return url.href;
}

/**
 * Whether the URL has secrets that `reportedAddress` removes. Also checks the fragment, where some sign-in services put
 * them.
 */
export function hasSecrets(): boolean {
  const { searchParams, hash } = new URL(location.href);
  const names = [...searchParams.keys(), ...new URLSearchParams(hash.slice(1)).keys()];
  return names.some((name) => isPrivate(name));
}
