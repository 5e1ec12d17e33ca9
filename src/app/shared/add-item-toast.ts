const SHOWN = 'animate_in';
let hiding: ReturnType<typeof setTimeout> | undefined;

/** Shows for a while that something went into the bag, on a page that has the element "addItemToast" for it. */
export function showAddItemToast(milliseconds: number): void {
  // Pages that were left stay in the document, with a note of their own.
  const notes = Array.from(document.querySelectorAll('#addItemToast'));
  const note = notes.find((element) => !element.closest('.ion-page-hidden'));
  clearTimeout(hiding);
  for (const element of notes) element.classList.toggle(SHOWN, element === note);
  hiding = setTimeout(() => note?.classList.remove(SHOWN), milliseconds);
}
