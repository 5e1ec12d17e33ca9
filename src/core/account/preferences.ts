import { KeptForm } from './kept-form';

/** What a member wants to hear of the brand, and how. */
export interface Preferences {
  /** By e-mail. */
  optin: boolean;
  /** By text message. */
  marketingsms: boolean;
  /** By messages of the phone app. */
  pushOptIn: boolean;
}

export type PreferencesForm = KeptForm<Preferences>;

/** What nobody has said yes to is a no. */
export function preferencesForm({ optin, marketingsms, pushOptIn }: { [Name in keyof Preferences]?: unknown }) {
  return new KeptForm<Preferences>({ optin: !!optin, marketingsms: !!marketingsms, pushOptIn: !!pushOptIn });
}
