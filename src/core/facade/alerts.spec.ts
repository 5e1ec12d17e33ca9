import { askGuest, tellGuest } from './alerts';
import { guestWithAlerts } from './facade-fixture';

test('an alert is asked for only if it answers the guest’s tap at once', async () => {
  const guest = guestWithAlerts();
  const button = document.body.appendChild(document.createElement('button'));
  let asksLater!: Promise<unknown>;
  button.onclick = () => {
    void askGuest(guest, { title: 'At once' });
    asksLater = new Promise((done) => setTimeout(done)).then(() => void askGuest(guest, { title: 'Later' }));
  };
  button.click();
  await asksLater;
  expect(guest.alerts().map(({ title, isAsked }) => [title, isAsked])).toEqual([
    ['At once', true],
    ['Later', false],
  ]);
});

test('a question ignores hasty taps, but not a message', () => {
  const guest = guestWithAlerts();
  void askGuest(guest, { title: 'Remove this item?' });
  void tellGuest(guest, { title: 'Removed' });
  expect(guest.alerts().map(({ isQuestion }) => isQuestion)).toEqual([true, false]);
});
