const SHOWN = 'animate_in';
const hiding = new Map<string, ReturnType<typeof setTimeout>>();

/** Says for a while, over whatever page is open by then, that something went into the bag. */
export function showAddItemToast(milliseconds: number, done = 'added'): void {
  show('addItemToast', `Item ${done}!`, milliseconds);
}

/** Says in the same place at which restaurant the order is now. */
export function showOrderPlaceToast(address: string): void {
  show('orderPlaceToast', `Ordering from ${address}`, 5000);
}

function show(id: string, text: string, milliseconds: number): void {
  const toast = document.getElementById(id);
  toast?.querySelector('span:last-child')?.replaceChildren(text);
  toast?.classList.add(SHOWN);
  clearTimeout(hiding.get(id));
  hiding.set(
    id,
    setTimeout(() => toast?.classList.remove(SHOWN), milliseconds),
  );
}
