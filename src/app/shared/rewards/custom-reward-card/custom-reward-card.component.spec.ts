import { inputBinding, outputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { facadeWith } from '../../../../core/facade/facade-fixture';
import { OloReward } from '../../../../core/models/olo-reward.model';
import { PunchhRedeemable, PunchhReward } from '../../../../core/models/punchh.model';
import { Modals } from '../../../../core/shell/modals';
import { EventStateActions } from '../../../../core/state/event-state-actions.service';
import { screenOf } from '../../../../core/util/screen-fixture';
import { MemberReward } from '../punchh-helper.service';
import { RewardParamsService } from '../reward-params.service';
import { CustomRewardCardComponent } from './custom-reward-card.component';

const shake = new PunchhRedeemable({
  redeemable_id: 303,
  name: 'Any Shake',
  points_required_to_redeem: 300,
  meta_data: '{"keyword":"shake"}',
});
const offer = (data = {}) => new PunchhReward({ reward_id: 501, name: 'Free Fries', ...data });

function start(width = 390) {
  vi.stubGlobal('innerWidth', width);
  const genericEvent = vi.fn();
  const ask = vi.spyOn(Modals.prototype, 'ask').mockResolvedValue(undefined);
  const queryParamMap = new BehaviorSubject(convertToParamMap({ inStore: 'true' }));
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { queryParamMap } },
      { provide: EventStateActions, useValue: { genericEvent } },
    ],
  });
  facadeWith();
  const chosen = vi.fn();
  const draw = async (reward: MemberReward | OloReward, inputs: Record<string, unknown> = {}) => {
    const bindings = Object.entries({ reward, ...inputs }).map(([name, value]) => inputBinding(name, () => value));
    const fixture = TestBed.createComponent(CustomRewardCardComponent, {
      bindings: [...bindings, outputBinding('activateReward', chosen)],
    });
    await fixture.whenStable();
    return screenOf(fixture);
  };
  return { draw, ask, chosen, genericEvent, queryParamMap };
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const ends = { expiring_at: '2026-12-30T12:00:00' };
const inBag = { bagReward: true, rewardsRequired: 300 };

test.each([
  ['an offer', 390, offer(ends), {}, 'Free Fries Expires 12/30/26 View Offer'],
  ['an offer without end', 390, offer(), {}, 'Free Fries View Offer'],
  ['an offer on a wide screen', 1280, offer(ends), {}, 'Expires 12/30/26 Free Fries View Details'],
  ['an affordable reward', 390, shake, { loyaltyPoints: 300 }, 'Any Shake View Details'],
  ['a reward that is too expensive', 390, shake, { loyaltyPoints: 299 }, 'Any Shake Unlock at 300 Zivar'],
  ['a reward in the bag', 1280, new OloReward({ label: 'Any Shake' }), inBag, 'Any Shake Redeem'],
  [
    'the applied reward',
    390,
    new OloReward({ label: 'Any Shake' }),
    { ...inBag, isSelected: true },
    'Any Shake Remove',
  ],
])('the text of %s', async (_, width, reward, inputs, text) => {
  const words = (all: string) => all.replace(/\s/g, '');
  expect(words((await start(width).draw(reward, inputs)).text())).toBe(words(text));
});

test('a tap opens and reports the details, but in the bag it only emits an event', async () => {
  const { draw, ask, chosen, genericEvent } = start();
  await (await draw(shake, { loyaltyPoints: 420 })).tap('View Details Any Shake');
  const data = { purchasableReward: shake, reward: null, scanReward: false, inStore: true, isLocked: false };
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.any(Function), expect.objectContaining({ props: { data } }));
  const params = { reward_name: 'Any Shake', point_value: 300 };
  expect(genericEvent).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ label: 'Any Shake | 300', params }));

  await (await draw(new OloReward({ label: 'Fries' }), inBag)).tap('Redeem Fries');
  expect(chosen).toHaveBeenCalledOnce();
  expect(ask).toHaveBeenCalledOnce();
});

test('the details offer an order again after `inStore` was removed from the URL', async () => {
  const { draw, ask, queryParamMap } = start();
  const { tap } = await draw(offer());
  queryParamMap.next(convertToParamMap({}));
  await tap('View Offer Free Fries');
  const data = expect.objectContaining({ inStore: false });
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.any(Function), expect.objectContaining({ props: { data } }));
});

test('a link opens its reward once, even if the reward is locked or its card appears later', async () => {
  const { draw, ask, genericEvent } = start();
  const links = TestBed.inject(RewardParamsService);
  links.setOfferParams('shake');
  await draw(offer());
  const early = await draw(shake);
  await draw(shake);
  expect(ask).toHaveBeenCalledOnce();
  links.setOfferParams('shake');
  await early.settle();
  expect(ask).toHaveBeenCalledTimes(2);
  expect(genericEvent).not.toHaveBeenCalled();
});
