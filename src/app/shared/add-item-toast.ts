import { signal } from '@angular/core';

/** A word to the guest that goes away by itself. Its text stays until the next one: it has to fade with the toast. */
class Toast {
  readonly isShown = signal(false);
  /** Each time anew, also with the same text, so that a screen reader hears every one. */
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

/** The toasts about the bag. They belong to no page, since many a page is left as soon as it has something to tell. */
export const BAG_TOASTS = { added: new Toast(), offer: new Toast(), restaurant: new Toast() };

/** Makes way for another message: all have the same place on the screen. */
export function hideBagToasts(): void {
  for (const toast of Object.values(BAG_TOASTS)) toast.hide();
}

/** Says for a while, over whatever page is open by then, that something went into the bag. */
export function showAddItemToast(milliseconds: number, done = 'Added'): void {
  BAG_TOASTS.added.show(`Item ${done}!`, milliseconds);
}

/** Says, above the button that applies an offer, that an item which the offer needs went into the bag. */
export function showOfferItemToast(): void {
  BAG_TOASTS.offer.show('+ Item added!', 2500);
}

/** Says in the same place at which restaurant the order is now. */
export function showOrderPlaceToast(address: string): void {
  BAG_TOASTS.restaurant.show(`Ordering from ${address}`, 5000);
}
