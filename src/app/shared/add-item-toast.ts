import { signal } from '@angular/core';

/** A short message that disappears by itself. Its text stays while the toast fades out. */
class Toast {
  readonly isShown = signal(false);
  /** A new object for each message, so that screen readers also read the same text again. */
  readonly message = signal({ text: '' });
  private hiding?: ReturnType<typeof setTimeout>;

  show(text: string, milliseconds: number): void {
    hideBagToasts();
    this.message.set({ text });
    this.isShown.set(true);
    this.hiding = setTimeout(() => this.hide(), milliseconds);
  }

  hide(): void {
    clearTimeout(this.hiding);
    this.isShown.set(false);
  }
}

/** The toasts about the bag. They belong to no page, because many pages close as soon as they show one. */
export const BAG_TOASTS = { added: new Toast(), offer: new Toast(), restaurant: new Toast() };

/** Hides all toasts before a new one, because they share a position on the screen. */
export function hideBagToasts(): void {
  for (const toast of Object.values(BAG_TOASTS)) toast.hide();
}

/** Shows that an item was added or changed, over any page. */
export function showAddItemToast(milliseconds: number, done = 'added'): void {
  BAG_TOASTS.added.show(`Item ${done}!`, milliseconds);
}

/** Shows that an item for an offer was added. */
export function showOfferItemToast(): void {
  BAG_TOASTS.offer.show('+ Item added!', 2500);
}
