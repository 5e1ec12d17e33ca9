import { firstValueFrom, Subject } from 'rxjs';
import { Answers, basketAt, facadeWith, member, refusal } from '../../core/facade/facade-fixture';
import { Login } from '../../core/models/credential.model';
import { Menu } from '../../core/models/menu.model';
import { CustomOloOrderingService } from '../api/custom-olo-ordering.service';
import { CustomAppStateActions } from './custom-app-state-actions.service';

const brandFacade = (answers: Answers = {}) =>
  facadeWith(answers, {}, CustomAppStateActions, [CustomOloOrderingService]);

test('a sign-out removes the basket, even if a late response stores it again', async () => {
  const late = new Subject<unknown>();
  const { actions, now, sent, dispatch } = brandFacade({ asap: () => firstValueFrom(late) });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', basketAt(101));
  const change = actions.setAsap();
  await vi.waitFor(() => expect(sent).toContain('asap'));
  const left = actions.userLoggedOut();
  expect(now()).toMatchObject({ basket: null, authentication: null });
  late.next(basketAt(101, { timemode: 'asap' }));
  await change;
  await left;
  expect(now().basket).toBeNull();
});

test('restores a member’s basket for this member only', async () => {
  let next = 'ben';
  const login = () => member({ userguid: next });
  const { actions, now, sent, dispatch } = brandFacade({ login, getBasket: basketAt(101), location: { id: 101 } });
  dispatch('AUTHENTICATE', member({ userguid: 'ann' }));
  dispatch('SET_BASKET', basketAt(101, { id: 'b1' }));
  await actions.userLoggedOut();
  await actions.authenticate(new Login({}));
  await actions.getBasket();
  expect([now().basket, sent.includes('getBasket')]).toEqual([null, false]);

  dispatch('SESSION_ENDED', undefined);
  next = 'ann';
  await actions.authenticate(new Login({}));
  await vi.waitFor(() => expect(now().basket?.vendorid).toBe(101));
  // After its order, the basket doesn't return.
  actions.clearBasket();
  await actions.getBasket();
  expect(now().basket).toBeNull();
});

test('reloads the menu, and rejects for an unknown restaurant', async () => {
  const asked: unknown[] = [];
  const { actions, now, dispatch } = brandFacade({
    location: (slug: string) => (slug === 'dayton' ? { id: 101 } : undefined),
    localMenu: (_: unknown, { refresh }: { refresh: boolean }) => asked.push(refresh) && new Menu({ id: 1 }),
  });
  dispatch('SET_BASKET', basketAt(101));
  const { payload } = await actions.localGetLocation('dayton', { refresh: true });
  expect(payload.menu).toBe(now().selectedMenu);
  expect(asked).toEqual([true]);
  await expect(actions.localGetLocation('atlantis')).rejects.toHaveProperty('message');
  expect(now().basket?.vendorid).toBe(101);
});

test.each([
  ["another member's basket", refusal(101, "User doesn't own basket"), true],
  ['any other refusal of the member', refusal(101), false],
])('whether a refusal signs the member out: %s', async (_, failure, staysSignedIn) => {
  const { actions, now, dispatch } = brandFacade({ dispatchAddress: failure });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', basketAt(101));
  await expect(actions.setDispatchAddress({} as never)).rejects.toMatchObject({ num: 101 });
  await actions.getBasket();
  expect(!!now().authentication).toBe(staysSignedIn);
});
