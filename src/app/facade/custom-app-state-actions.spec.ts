import { firstValueFrom, Subject } from 'rxjs';
import { Answers, basketAt, facadeWith, member, refusal } from '../../core/facade/facade-fixture';
import { Login } from '../../core/models/credential.model';
import { Menu } from '../../core/models/menu.model';
import { CustomOloOrderingService } from '../api/custom-olo-ordering.service';
import { CustomAppStateActions } from './custom-app-state-actions.service';

const brandFacade = (answers: Answers = {}) =>
  facadeWith(answers, {}, CustomAppStateActions, [CustomOloOrderingService]);

test('signing out takes the bag along at once, also one that a late answer brings back', async () => {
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

test('the bag that a member has left is there again for her, and for nobody else', async () => {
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
});

test('the menu page gets a fresh menu, and hears of a restaurant that is not there', async () => {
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
])('%s as a reason to sign out', async (_, failure, staysSignedIn) => {
  const { actions, now, dispatch } = brandFacade({ dispatchAddress: failure });
  dispatch('AUTHENTICATE', member());
  dispatch('SET_BASKET', basketAt(101));
  await expect(actions.setDispatchAddress({} as never)).rejects.toMatchObject({ num: 101 });
  await actions.getBasket();
  expect(!!now().authentication).toBe(staysSignedIn);
});
