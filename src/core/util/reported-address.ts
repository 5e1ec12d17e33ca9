import { isSecret } from './secrets';

/** What sign-in services hand over is secret in an address alone: elsewhere these words name other things. */
const isPrivate = (parameter: string) => isSecret(parameter) || ['code', 'state'].includes(parameter.toLowerCase());

/** The address of the page as outside services may know it: without sign-in codes, tokens and e-mail addresses. */
export function reportedAddress(address = location.href): string {
  const url = new URL(address);
  for (const name of [...url.searchParams.keys()]) if (isPrivate(name)) url.searchParams.delete(name);
  url.hash = '';
  return url.href;
}

/** Whether the address holds what `reportedAddress` would take out, also behind the `#`, where some sign-in services put it. */
export function hasSecrets(address = location.href): boolean {
  const { searchParams, hash } = new URL(address);
  const names = [...searchParams.keys(), ...new URLSearchParams(hash.slice(1)).keys()];
  return names.some((name) => isPrivate(name));
}
