import { pause } from '../util/pause';
import { ModalResult } from './modal-queue-item.model';

interface Overlay {
  present(): Promise<void>;
  onDidDismiss(): Promise<ModalResult>;
}

/**
 * Shows a modal or an alert, and waits until it is removed and the focus has returned. In Ionic 9, `onDidDismiss`
 * resolves a moment earlier, when it would still disturb the next overlay.
 */
export async function presentUntilClosed(overlay: Overlay, opened?: () => void): Promise<ModalResult> {
  const closed = overlay.onDidDismiss();
  await overlay.present();
  opened?.();
  const result = await closed;
  await pause();
  return result;
}
