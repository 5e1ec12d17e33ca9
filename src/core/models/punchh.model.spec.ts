/*
 * Checks how the loyalty models turn program records into display values: price texts, purchase
 * ids, references, barcodes and history texts. The models are built from plain objects, so the
 * conversion in the constructors is tested together with the getters.
 */
import { PunchhHistoryEvent, PunchhRedeemable, PunchhReward, PunchhWalletRedeemable } from './punchh.model';

test('rewards for points have a price text, and the two classes stay distinct', () => {
  const offer = new PunchhRedeemable({ redeemable_id: 301, points_required_to_redeem: 40, description: 'One\nTwo' });
  expect([offer.getPriceName(), offer.getPurchaseId(), offer.getDescriptionPretty()]).toEqual([
    '40 Zivar',
    '301',
    'One<br />Two',
  ]);
  expect(offer).not.toBeInstanceOf(PunchhWalletRedeemable);
});

test('a reward contains its redemption, but has no barcode of its own', () => {
  // The details are sent as a plain object; `getReference` can be called on them only because the
  // constructor makes them a `PunchhRedemption`.
  const reward = new PunchhReward({ reward_id: 501, redemption_details: { redeemable_id: 601 } });
  expect(reward.redemption_details!.getReference()).toBe('601');
  expect(reward.getBarcode()).toBeNull();
});

test.each([
  ['Redemption', '(30)', '-30'],
  ['Redemption', '(0)', ''],
  ['Redemption', 'Item', ''],
  ['Checkin', '+125 Zivar', '+125 Zivar'],
])('a %s of "%s" shows "%s"', (event_type, event_value, shown) => {
  expect(new PunchhHistoryEvent({ event_type, event_value }).event_value_points).toBe(shown);
});

test('the history removes the first "punches" of a text', () => {
  const event = new PunchhHistoryEvent({
    event_title: '10 Punches earned, punches!',
    date: '2026-12-21T17:30:00-05:00',
  });
  expect(event.event_title).toBe('10  earned, punches!');
  expect(event.date!.isValid()).toBe(true);
  // A copy must keep the second "punches", so the cleaning may run only once.
  expect(new PunchhHistoryEvent(event)).toEqual(event);
});
