import { KeptForm } from './kept-form';

test('changed fields are sent and remain, and all others follow the platform', () => {
  const form = new KeptForm({ name: 'Ann', phone: '1' });
  form.patchValue({ name: 'Anna' });
  form.follow({ name: 'Ann', phone: '2' });
  expect(form.value).toEqual({ name: 'Anna', phone: '2' });
  expect(form.takeChanges()).toEqual({ name: 'Anna' });
  form.accept();
  expect(form.changes()).toEqual({});
});

test('a checkbox that changes again during its save is sent again', () => {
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
