import { Basket } from '../models/basket.model';
import { OloReward } from '../models/olo-reward.model';
import { basketAt, facadeWithBasket, refusal } from './facade-fixture';

const REWARD = new OloReward({ rewardid: 3, reference: 'fries', membershipid: 1 });

test('after a refused discount, applies the replaced one again', async () => {
  const before = { total: 8, appliedrewards: [REWARD] };
  const { actions, now, sent } = facadeWithBasket(
    { removeReward: basketAt(101), applyCoupon: refusal(201), applyRewards: basketAt(101, before) },
    before,
  );
  await expect(actions.applyCoupon('OLD')).rejects.toMatchObject({ num: 201 });
  expect(sent).toEqual(['removeReward', 'applyCoupon', 'getBasket', 'applyRewards']);
  expect(now().basket?.total).toBe(8);
});

test('a discount that the platform refuses is applied if the basket has it, because the browser has repeated the request', async () => {
  const rewarded = basketAt(101, { appliedrewards: [REWARD] });
  const { actions, now } = facadeWithBasket({ applyRewards: refusal(216), getBasket: rewarded });
  await actions.applyReward(REWARD);
  expect(now().basket?.appliedrewards).toHaveLength(1);
});

test('a reward replaces a coupon and the same reward', async () => {
  const applied = basketAt(101, { total: 6 });
  const { actions, sent } = facadeWithBasket(
    { removeCoupon: basketAt(101), removeReward: basketAt(101), applyRewards: applied },
    { coupon: { couponcode: 'MAPLE' }, appliedrewards: [REWARD] },
  );
  await actions.applyReward(REWARD);
  expect(sent).toEqual(['removeCoupon', 'removeReward', 'applyRewards', 'getBasket']);
});

test.each([
  ['an index alone is only stored', [2], []],
  ['no arguments remove the tip', [], [0]],
  ['the same amount is not sent again', [1, 1.5], []],
  ['another amount is sent', [1, 2], [2]],
  ['0 is an amount', [0, 0], [0]],
])('tip: %s', async (_, args, amounts) => {
  const asked: number[] = [];
  const applyTip = (basket: Basket, amount: number) => asked.push(amount) && basket;
  const { actions, now } = facadeWithBasket({ applyTip }, { tip: 1.5 });
  await actions.applyTip(...args);
  expect(asked).toEqual(amounts);
  expect(now().tipIndex).toBe(args[0]);
});
