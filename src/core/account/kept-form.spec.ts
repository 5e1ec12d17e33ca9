import { KeptForm } from './kept-form';

test('what was changed here is sent and stays, all the rest follows the platform', () => {
  const form = new KeptForm({ name: 'Ann', phone: '1' });
  form.patchValue({ name: 'Anna' });
  form.follow({ name: 'Ann', phone: '2' });
  expect(form.value).toEqual({ name: 'Anna', phone: '2' });
  expect(form.takeChanges()).toEqual({ name: 'Anna' });
  form.accept();
  expect(form.changes()).toEqual({});
});

test('a box that is ticked again while its save is under way is sent once more', () => {
  const form = new KeptForm({ optin: true });
  form.setValue({ optin: false });
  expect(form.takeChanges()).toEqual({ optin: false });
  form.setValue({ optin: true });
  form.accept();
  expect(form.changes()).toEqual({ optin: true });
  expect(form.takeChanges()).toEqual({ optin: true });
  form.restore();
  expect(form.value).toEqual({ optin: false });
});
