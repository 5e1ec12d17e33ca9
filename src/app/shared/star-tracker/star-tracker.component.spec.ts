/*
 * Renders the whole tracker from dispatched loyalty points, and checks its message and the CSS
 * classes of its rings.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { facadeWith, member } from '../../../core/facade/facade-fixture';
import { screenOf } from '../../../core/util/screen-fixture';
import { StarTrackerComponent } from './star-tracker.component';

function show() {
  const fixture = TestBed.createComponent(StarTrackerComponent);
  return screenOf(fixture);
}

describe('StarTrackerComponent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideRouter([])] }));

  // The points lie around the thresholds: 149 is one short of 150, and both 150 and 299 count
  // towards 300. At 500, the message names no further tier.
  it.each([
    [0, 'EARN STARS & REDEEM FOR FREE FOOD! LEARN MORE'],
    [149, 'ONLY 1 MORE STAR TO YOUR FIRST REWARD! ORDER NOW'],
    [150, 'REWARD EARNED! CLAIM NOW ONLY 150 MORE STARS TO YOUR NEXT TIER!'],
    [299, 'REWARD EARNED! CLAIM NOW ONLY 1 MORE STAR TO YOUR NEXT TIER!'],
    [500, 'REWARD EARNED! FREE FOOD AWAITS! CLAIM NOW'],
  ])('shows the next reward to a member with %i Zivar', async (currentPoints, message) => {
    const { dispatch } = facadeWith();
    dispatch('AUTHENTICATE', member({ firstname: 'Ann' }));
    dispatch('LOYALTY_POINTS', { currentPoints });
    const { settle, text } = show();
    await settle();
    expect(text('.message')).toBe(message);
  });

  it('fills its rings only once per start of the app, and lights up the reached stars', async () => {
    facadeWith().dispatch('LOYALTY_POINTS', { currentPoints: 300 });
    const first = show();
    await first.settle();
    const rings = [...first.element.querySelectorAll('app-star-tracker-star')];
    const isReached = (ring: Element) => ring.classList.contains('reached');
    // The points already suffice for two rewards, but no star lights up before its ring's
    // animation has ended.
    expect(rings.map(isReached)).toEqual([false, false, false]);
    // Dispatched by hand, so the test doesn't depend on a real animation.
    rings.forEach((ring) => ring.dispatchEvent(new Event('animationend')));
    await first.settle();
    expect(rings.map(isReached)).toEqual([true, true, false]);

    // A second component in the same test gets the same tracker service, so its rings start as
    // already filled.
    const second = show();
    await second.settle();
    expect(second.element.querySelector('.filling')).toBeNull();
    expect(second.text('.count strong')).toBe('300');
  });
});
