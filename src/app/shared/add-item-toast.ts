const SHOWN = 'animate_in';
let hiding: ReturnType<typeof setTimeout> | undefined;

/** Says for a while, over whatever page is open by then, that something went into the bag. */
export function showAddItemToast(milliseconds: number, done = 'added'): void {
  const toast = document.getElementById('addItemToast');
  toast?.querySelector('span')?.replaceChildren(`Item ${done}!`);
  toast?.classList.add(SHOWN);
  clearTimeout(hiding);
  hiding = setTimeout(() => toast?.classList.remove(SHOWN), milliseconds);
}
