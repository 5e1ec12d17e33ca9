import { Location } from '@angular/common';
import { DestroyRef, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { Subject } from 'rxjs';

const closeRequests = new Subject<void>();

/** Closes whatever a step back would close: for a link from outside that opens another page, and when a member has gone. */
export function closeDialogs(): void {
  closeRequests.next();
}

/** For whatever a step back in the browser closes, as long as it stands there. */
export function closeOnStepBack(close: () => void): void {
  const back = closeRequests.subscribe(close);
  back.add(inject(Location).subscribe(close));
  inject(DestroyRef).onDestroy(() => back.unsubscribe());
}

/** Closes a modal with an answer, or without one. */
export type ModalCloser = (answer?: unknown) => Promise<void>;

/**
 * For the component of a modal: how it closes itself. A step back in the browser closes it too, without an answer, unless the
 * modal `insists` on one.
 */
export function modalCloser({ insists = false } = {}): ModalCloser {
  const overlay = inject(IonModalToken, { optional: true }) as HTMLIonModalElement | null;
  // Whoever closes a modal that is closing already has nothing left to do.
  const close: ModalCloser = async (answer) => void (await overlay?.dismiss(answer).catch(() => undefined));
  if (!insists) closeOnStepBack(() => void close());
  return close;
}
