import { MANY_TRIALS } from './app-fixture';
import { Act, Guest, Who, expectNothingBroken } from './order-faults-fixture';

const signOut = (guest: Guest) => guest.signOut();
const makeRoom = (guest: Guest) => guest.signOut().then(() => guest.signIn('ben'));

const leavers: Who[] = ['a member', 'a member at a kiosk', 'a guest at a kiosk'];
describe.each(leavers)('the next guest reads nothing of the order if %s', MANY_TRIALS, (who) => {
  test.each<[string, Act]>([
    ['signs out', signOut],
    ['reloads the page and signs out', (guest) => guest.open().then(() => signOut(guest))],
    ['signs out, and the next member signs in', makeRoom],
    [
      'signs out, and the next member signs in and reloads the page',
      (guest) => makeRoom(guest).then(() => guest.open()),
    ],
  ])('%s', (_, act) => expectNothingBroken(who, act));
});

test('the next member reads nothing of an order whose app was closed for 70 minutes', MANY_TRIALS, () =>
  expectNothingBroken('a member', async (guest) => {
    await guest.open(70);
    await makeRoom(guest);
    await guest.open();
  }),
);
