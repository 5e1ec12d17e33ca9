import { pause } from '../util/pause';
import { ModalResult } from './modal-queue-item.model';

interface Overlay {
  present(): Promise<void>;
  onDidDismiss(): Promise<ModalResult>;
}

/**
 * Shows a modal or an alert, and waits until it is gone from the page and has given the focus back. It tells of its end a
 * moment earlier, when whatever opens next would still meet it.
 */
export async function presentUntilClosed(overlay: Overlay, opened?: () => void): Promise<ModalResult> {
  const closed = overlay.onDidDismiss();
  await overlay.present();
  opened?.();
  const result = await closed;
  await pause();
  return result;
}
