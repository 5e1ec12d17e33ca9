const SECRETS = /^(code|state|email|rwg_token|.*token)$/i;

/** The address of the page as outside services may know it: without sign-in codes, tokens and e-mail addresses. */
export function reportedAddress(address = location.href): string {
  const url = new URL(address);
  for (const name of [...url.searchParams.keys()]) if (SECRETS.test(name)) url.searchParams.delete(name);
  url.hash = '';
  return url.href;
}
