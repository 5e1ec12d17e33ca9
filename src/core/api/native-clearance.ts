/** Values that the bot protection expects after a passed challenge. Stored until the web view closes. */
interface NativeClearance {
  cookie: string;
  userAgent: string;
  /** A JSON object as text; may be empty. */
  extraHeaders: string;
}

const KEYS = {
  cookie: 'http_native_cookie',
  userAgent: 'http_native_user_agent',
  extraHeaders: 'http_native_extra_headers',
} as const;

/** Reads the clearance from the fragment of the challenge's last URL. All unknown parameters are cookies. */
export function clearanceOf(address: URL): NativeClearance {
  const clearance: NativeClearance = { cookie: '', userAgent: '', extraHeaders: '' };
  for (const [name, value] of new URLSearchParams(address.hash.slice(1))) {
    if (name === 'user-agent') clearance.userAgent = value;
    else if (name === 'extra-headers') clearance.extraHeaders = value;
    else clearance.cookie += `${name}=${value}; `;
  }
  return clearance;
}

export function storeClearance(clearance: NativeClearance): void {
  for (const name of ['cookie', 'userAgent', 'extraHeaders'] as const)
    sessionStorage.setItem(KEYS[name], clearance[name]);
}

export function storedClearance(): NativeClearance {
  const read = (name: keyof NativeClearance) => sessionStorage.getItem(KEYS[name]) ?? '';
  return { cookie: read('cookie'), userAgent: read('userAgent'), extraHeaders: read('extraHeaders') };
}
