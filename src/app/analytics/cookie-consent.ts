/** The consent manager's cookie category that includes the messaging service. */
const GROUP = 'C0003';

interface ConsentManager {
  OnConsentChanged(callback: (change: { detail?: string[] }) => void): void;
}

/** Whether the guest has agreed, according to the consent manager's cookie. */
export function hasConsent(): boolean {
  return new RegExp(`(^|; ?)OptanonConsent=[^;]*${GROUP}%3A1`).test(document.cookie);
}

/** Calls `callback` when the guest changes a consent. Returns `false` if there is no consent manager (yet). */
export function onConsent(callback: (isGiven: boolean) => void): boolean {
  const manager = (window as { OneTrust?: ConsentManager }).OneTrust;
  manager?.OnConsentChanged(({ detail }) => callback(!!detail?.includes(GROUP)));
  return !!manager;
}
