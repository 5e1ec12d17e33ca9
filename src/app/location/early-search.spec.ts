import { openEarlySearch, storeEarlySearch } from './early-search';

const HTML = '<div id="outline"><form class="search"><input /></form></div>';

/** Shows the outline as after a load, and returns its search. */
function load() {
  document.body.innerHTML = HTML;
  openEarlySearch();
  const form = document.querySelector('form')!;
  return { form, field: form.querySelector('input')! };
}

afterEach(() => {
  document.body.innerHTML = '';
  history.replaceState(null, '');
});

it('restores a search once, after the reload for a missing file', () => {
  history.replaceState({ navigationId: 3 }, '');
  const { form, field } = load();
  field.value = 'Dayton';
  form.dispatchEvent(new Event('submit'));
  storeEarlySearch();

  const reloaded = load();
  expect(reloaded.field.value).toBe('Dayton');
  expect(document.activeElement).toBe(reloaded.field);
  expect(reloaded.form.dataset['text']).toBe('Dayton');
  expect(history.state).toEqual({ navigationId: 3 });
  expect(load().field.value).toBe('');
});
