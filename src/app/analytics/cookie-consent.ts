/** Under this name the consent manager of the web site keeps what serves advertising and messages. */
const GROUP = 'C0003';

interface ConsentManager {
  OnConsentChanged(tell: (change: { detail?: string[] }) => void): void;
}

/** Whether the visitor has agreed, as the consent manager's cookie says. */
export function hasConsent(): boolean {
  return new RegExp(`(^|; ?)OptanonConsent=[^;]*${GROUP}%3A1`).test(document.cookie);
}

/** Tells each time when the visitor agrees or takes it back. Answers false where there is no consent manager (yet). */
export function onConsent(tell: (isGiven: boolean) => void): boolean {
  const manager = (window as { OneTrust?: ConsentManager }).OneTrust;
  manager?.OnConsentChanged(({ detail }) => tell(!!detail?.includes(GROUP)));
  return !!manager;
}
