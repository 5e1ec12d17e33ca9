const SECRETS = /^(code|state|email|rwg_token|.*token)$/i;

/** The address of the page as outside services may know it: without sign-in codes, tokens and e-mail addresses. */
export function reportedAddress(address = location.href): string {
  const url = new URL(address);
  for (const name of [...url.searchParams.keys()]) if (SECRETS.test(name)) url.searchParams.delete(name);
  url.hash = '';
  return url.href;
}

/** Whether the address holds what `reportedAddress` would take out, also behind the `#`, where some sign-in services put it. */
export function hasSecrets(address = location.href): boolean {
  const { searchParams, hash } = new URL(address);
  const names = [...searchParams.keys(), ...new URLSearchParams(hash.slice(1)).keys()];
  return names.some((name) => SECRETS.test(name));
}
