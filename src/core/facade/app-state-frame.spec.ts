import { HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, Subject } from 'rxjs';
import { facadeWith, member, offline, refusal, restaurant } from './facade-fixture';

test.each([
  ['a refusal', refusal(209, 'Already submitted.'), { message: 'Already submitted.', statusCode: 400, code: 209 }],
  ['its body alone', { num: 209, message: 'Already submitted.' }, { message: 'Already submitted.', code: 0 }],
  ['no network', offline(), { message: 'Check your connection, then try again.', code: 0 }],
  ['a list of texts', { error: { errors: [{ detail: 'Too short.' }] } }, { message: 'Too short.', code: 0 }],
  ['anything', {}, { message: 'Something went wrong', code: 0 }],
])('the stored error after %s', (_, failure, error) => {
  const { actions, now } = facadeWith();
  actions.handleActionError(failure);
  expect(now().errors).toMatchObject({ error });
});

test.each([503, 429])('a gateway’s plain text is not shown to the guest (%s)', async (status) => {
  const { actions } = facadeWith({ search: new HttpErrorResponse({ status, error: 'upstream connect error' }) });
  const failure = await actions.setSearchLocation({ latitude: 39.7, longitude: -84.2 }).catch((thrown) => thrown);
  expect(actions.getErrorMessage(failure)).toBe('Something went wrong');
});

test('a failure with the number 101 signs out', async () => {
  const { actions, now, dispatch } = facadeWith();
  dispatch('AUTHENTICATE', member());
  actions.handleActionError({ num: 101 });
  await vi.waitFor(() => expect(now().authentication).toBeNull());
});

test('an alert shows the appended errors, and does not open without any', () => {
  const { actions, alerts } = facadeWith();
  actions.clearErrors();
  actions.openModalWithErrors('Heads Up');
  expect(alerts()).toEqual([]);
  actions.appendError('Fries were left out.');
  actions.appendError({ num: 1 });
  actions.openModalWithErrors('');
  const description = ['Fries were left out.', '{\n  "num": 1\n}'];
  // `ionAlert: false` shows the brand's own dialog, even on phones.
  expect(alerts()).toMatchObject([{ title: 'Alert', button: 'OK', description, ionAlert: false }]);
});

describe('searching restaurants', () => {
  const dayton = { latitude: 39.7, longitude: -84.2 };

  test('the same place is searched once, but again after a failure', async () => {
    let answer: unknown = offline();
    const { actions, sent } = facadeWith({ search: () => answer });
    await expect(actions.setSearchLocation(dayton)).rejects.toMatchObject({ status: 0 });
    answer = [restaurant(101)];
    await actions.setSearchLocation(dayton);
    const { payload } = await actions.setSearchLocation(dayton);
    expect(payload).toMatchObject([{ id: 101 }]);
    expect(sent).toEqual(['search', 'search']);
  });

  test('ignores a response that arrives too late', async () => {
    const slow = new Subject<unknown>();
    const { actions, now } = facadeWith({ search: () => firstValueFrom(slow), locations: [restaurant(102)] });
    const first = actions.getLocations(39.7, -84.2);
    await actions.getAllLocations();
    slow.next([restaurant(101)]);
    await first;
    expect(now().searchLocations).toMatchObject([{ id: 102 }]);
  });
});

test('does not select a restaurant without a menu', async () => {
  const { actions, now } = facadeWith({ menu: ({ id }: { id: number }) => (id === 101 ? { id } : refusal(860)) });
  await actions.setLocation(101);
  await expect(actions.setLocation(102)).rejects.toMatchObject({ num: 860 });
  expect(now().selectedLocation?.id).toBe(101);
});
