// Runs before the app, for the search field in the outline of index.html. The app continues its search: see
// custom-location-search.component.ts.

const findField = () => document.querySelector<HTMLInputElement>('#outline .search input');

/** Restores the text that `storeEarlySearch()` has stored, and remembers for which text the guest has started the search. */
export function openEarlySearch(): void {
  const field = findField();
  const form = field?.form;
  if (!form) return;
  // Enter and the button search for the text as soon as the app has started, unless the guest changes the text until then.
  form.addEventListener('submit', () => (form.dataset['text'] = field.value));
  const { search, ...state } = history.state ?? {};
  if (!search) return;
  history.replaceState(state, '');
  field.value = search.text;
  field.focus();
  if (search.isStarted) form.dataset['text'] = search.text;
}

/**
 * Stores the text for a reload. Uses the state of the page's history entry, because the browser doesn't restore the field
 * itself, and the guest may have forbidden storage.
 */
export function storeEarlySearch(): void {
  const field = findField();
  if (!field?.value) return;
  const search = { text: field.value, isStarted: field.form?.dataset['text'] === field.value };
  history.replaceState({ ...history.state, search }, '');
}
