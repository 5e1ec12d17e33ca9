import { KeptForm } from './kept-form';

/** How a member wants to receive marketing. */
export interface Preferences {
  /** By e-mail. */
  optin: boolean;
  /** By text message. */
  marketingsms: boolean;
  /** By push message. */
  pushOptIn: boolean;
}

export type PreferencesForm = KeptForm<Preferences>;

/** Missing values count as `false`. */
export function preferencesForm({ optin, marketingsms, pushOptIn }: { [Name in keyof Preferences]?: unknown }) {
  return new KeptForm<Preferences>({ optin: !!optin, marketingsms: !!marketingsms, pushOptIn: !!pushOptIn });
}
