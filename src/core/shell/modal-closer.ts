import { Location } from '@angular/common';
import { DestroyRef, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { Subject } from 'rxjs';

const closeRequests = new Subject<void>();

/** Closes the dialogs that Back in the browser would close, for example after a sign-out. */
export function closeDialogs(): void {
  closeRequests.next();
}

/** Calls `close` on Back in the browser and for `closeDialogs()`, until the caller is destroyed. */
export function closeOnStepBack(close: () => void): void {
  const back = closeRequests.subscribe(close);
  back.add(inject(Location).subscribe(close));
  inject(DestroyRef).onDestroy(() => back.unsubscribe());
}

/** Closes a modal with or without a result. */
export type ModalCloser = (answer?: unknown) => Promise<void>;

/**
 * Returns the function by which a modal's component closes itself. Back in the browser also closes it, without a
 * result, unless the modal `insists` on one.
 */
export function modalCloser({ insists = false } = {}): ModalCloser {
  const overlay = inject(IonModalToken, { optional: true }) as HTMLIonModalElement | null;
  // Ignore the error if the modal is already closing.
  const close: ModalCloser = async (answer) => void (await overlay?.dismiss(answer).catch(() => undefined));
  if (!insists) closeOnStepBack(() => void close());
  return close;
}
