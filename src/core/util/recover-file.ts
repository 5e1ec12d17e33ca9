import { CoreEnvironment } from '../settings/core-environment';
import { connectionHelp } from './connection-help';
import { MissingFile, isAnswered, claimReload, statusOf } from './load-file';
import { pause } from './pause';

interface Visit {
  /** The page that the guest wants. */
  address?: string;
  /** Whether the page must not reload now. */
  isBusy?: () => boolean;
  /** Whether a reload would lose what the guest has entered. */
  hasEntries?: boolean;
  beforeReload?: () => void;
  /** Whether this is a kiosk without a guest, which reloads by itself. `true` for a kiosk whose app hasn't started. */
  isUnattended?: () => boolean;
}

const CHECK_EVERY = 2000;
/** Longer, because a kiosk may reload many times until its host has a complete release. */
const RELOAD_EVERY = 10_000;
const LOSES_ENTRIES = 'The app has to reload for this. What you have entered will be lost.';

/**
 * Returns whether to load a missing file again: the guest wants it, or the host is back. If only a reload helps, the page
 * reloads, and the promise never settles.
 */
export async function recoverFile(missing: MissingFile, visit: Visit = {}): Promise<boolean> {
  const { address = location.href, isBusy = () => false, hasEntries, beforeReload } = visit;
  const { isUnattended = () => !!CoreEnvironment.isKiosk } = visit;
  const remedy = remedyFor(missing.status, { isBusy: isBusy(), hasEntries });
  const isSilent = remedy === 'reload' && claimReload(missing.file);
  const text = remedy === 'ask' ? LOSES_ENTRIES : missing.message;
  if (!isSilent && !(await askToTryAgain(missing, text, isUnattended))) return false;
  if (remedy === 'repeat' || isBusy()) return true;
  beforeReload?.();
  if (address === location.href) location.reload();
  // Otherwise Back would open the same page again.
  else if (new URL(address).pathname === location.pathname) location.replace(address);
  else location.assign(address);
  return new Promise(() => undefined);
}

/** A reload helps if the host has the file, or a newer release without it. */
export function remedyFor(status: number, { isBusy = false, hasEntries = false }): 'repeat' | 'ask' | 'reload' {
  if (!isAnswered(status) || isBusy) return 'repeat';
  return hasEntries ? 'ask' : 'reload';
}

/** Uses the dialog of index.html, because other dialogs would have to load files. */
async function askToTryAgain({ file, status }: MissingFile, text: string, isUnattended: () => boolean) {
  const dialog = document.querySelector('dialog')!;
  const [title, help] = dialog.querySelectorAll('h2, p');
  title.textContent = status ? "This Didn't Load" : 'No Internet Connection';
  help.textContent = status ? text : connectionHelp();
  dialog.returnValue = '';
  if (!dialog.open) dialog.showModal();
  if (!isAnswered(status)) void closeWhenBack(dialog, file);
  else void reloadWhile(isUnattended, dialog);
  await new Promise((closed) => dialog.addEventListener('close', closed, { once: true }));
  // At the start there is no page to which the guest could return.
  return dialog.returnValue === 'yes' || !!document.getElementById('outline');
}

async function closeWhenBack(dialog: HTMLDialogElement, file: string): Promise<void> {
  do await pause(CHECK_EVERY);
  while (dialog.open && !isAnswered(await statusOf([file])));
  if (dialog.open) dialog.close('yes');
}

/** Reloads even if the host still lacks the missing file, because a new release has other files. */
async function reloadWhile(isUnattended: () => boolean, dialog: HTMLDialogElement): Promise<void> {
  do await pause(RELOAD_EVERY);
  while (dialog.open && !(isUnattended() && isAnswered(await statusOf([]))));
  if (dialog.open) location.reload();
}
