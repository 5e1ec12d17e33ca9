import { firstValueFrom, ReplaySubject } from 'rxjs';
import { Basket } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { User } from '../models/user.model';
import { isHandled } from '../util/handled-failure';
import { basketAt, facadeWith, member, refusal, restaurant } from './facade-fixture';

describe('if the browser sends a request twice', () => {
  const list = (...ids: number[]) => ids.map((id) => new FavoriteOrder({ id, name: 'Lunch', vendorid: 101 }));

  test('a refused change of a list has succeeded, if the list shows it', async () => {
    const gone = refusal(202, 'There is no such item.', 404);
    const { actions, now, dispatch } = facadeWith({
      addFavoriteLocation: refusal(202, 'Already a favorite.'),
      favoriteLocations: [restaurant(101)],
      deleteFavoriteOrder: gone,
      favoriteOrders: list(1),
    });
    dispatch('AUTHENTICATE', member());
    await actions.addFavoriteLocation(restaurant(101));
    await expect(actions.addFavoriteLocation(restaurant(102))).rejects.toMatchObject({ num: 202 });
    await actions.deleteFavoriteOrder(list(2)[0]);
    expect(now().favoriteOrders).toEqual(list(1));
    await expect(actions.deleteFavoriteOrder(list(1)[0])).rejects.toMatchObject({ num: 202 });
  });

  test('a favourite order is saved once, and an older one with the same name stays', async () => {
    let saved = list(1);
    const { actions, now, dispatch } = facadeWith({
      addFavoriteOrder: () => (saved = list(1, 2, 3)),
      deleteFavoriteOrder: (_: User, { id }: FavoriteOrder) => (saved = saved.filter((other) => other.id !== id)),
      favoriteOrders: () => saved,
    });
    dispatch('AUTHENTICATE', member());
    dispatch('FAVORITE_ORDERS', saved);
    expect((await actions.addFavoriteBasket({ id: 'b1' }, 'Lunch')).payload).toEqual(list(1, 2));
    expect(now().favoriteOrders).toEqual(list(1, 2));
  });
});

test('shows the next guest nothing about an order that a member was saving', async () => {
  const late = new ReplaySubject<Basket>(1);
  const { actions, dispatch, alerts, sent } = facadeWith({ createBasketFromOrder: () => firstValueFrom(late) });
  dispatch('AUTHENTICATE', member());
  const saving = actions.addFavoriteOrder(new Order({ id: 'o1' }), 'Lunch').catch(isHandled);
  await vi.waitFor(() => expect(sent).toContain('createBasketFromOrder'));
  void actions.userLoggedOut();
  late.next(basketAt(101));
  expect(await saving).toBe(true);
  expect(alerts()).toEqual([]);
  expect(sent).not.toContain('addFavoriteOrder');
});
