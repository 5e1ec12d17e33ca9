/*
 * Tests the history page with a fake `getLoyaltyHistory`, from a failed load to paging and a
 * change of member. `open` signs a member in before it enters the page, and `shows` retries until
 * a text appears, because loading is asynchronous.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member, offline } from '../../../core/facade/facade-fixture';
import { PunchhHistoryEvent } from '../../../core/models/punchh.model';
import { SeoService } from '../../../core/shell/seo.service';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomRewardHistoryComponent } from './custom-reward-history.component';

/**
 * Events one day apart, newest first. The amount equals the position, so "$11.00" identifies the
 * eleventh row.
 */
const checkIns = (count: number) =>
  Array.from({ length: count }, (_, index) => {
    const date = new Date(Date.UTC(2026, 4, 28 - index)).toISOString();
    const description = `Earned 50 Zivar for spending $${index + 1}.00 at Main Street`;
    return new PunchhHistoryEvent({ event_type: 'Checkin', event_value: '+50 Zivar', description, date });
  });

function open(getLoyaltyHistory: () => unknown) {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { data: {} } } },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
    ],
  });
  const facade = facadeWith({ getLoyaltyHistory });
  facade.dispatch('AUTHENTICATE', member());
  const fixture = TestBed.createComponent(CustomRewardHistoryComponent);
  const screen = screenOf(fixture);
  fixture.componentInstance.ionViewWillEnter();
  // Counts the first section only, as the other tabs have sections of their own.
  const rows = () => screen.element.querySelectorAll('app-history-section:first-child li').length;
  const shows = (text: string) =>
    vi.waitFor(async () => {
      await screen.settle();
      expect(screen.text()).toContain(text);
    });
  return { ...facade, ...screen, page: fixture.componentInstance, rows, shows };
}

test('shows a failure instead of an empty history, then more events with each tap', async () => {
  let answer: unknown = offline();
  // The function reads `answer` at each call, so a new value takes effect with the next load.
  const { text, tap, rows, shows } = open(() => answer);
  await shows('Your history did not load');
  expect(text()).not.toContain('Nothing to see here');

  answer = checkIns(15);
  await tap('Try Again');
  await shows('You spent $1.00');
  // The first 10 of 15 events are shown, and the tap adds the other 5.
  expect(rows()).toBe(10);
  await tap('Common.Labels.load_more');
  expect(rows()).toBe(15);
  // Focus must move to the first new row, so that keyboard and screen reader users go on from
  // there.
  expect(document.activeElement?.textContent).toContain('You spent $11.00');
  expect(text()).not.toContain('load_more');
});

test('shows no events of the previous member', async () => {
  const { dispatch, page, rows, shows, settle } = open(() => checkIns(1));
  await shows('You spent $1.00');
  // The page isn't entered again, so the previous member's rows must go without a new load.
  page.ionViewWillLeave();
  dispatch('AUTHENTICATE', member({ email: 'bob@example.com' }));
  await settle();
  expect(rows()).toBe(0);
});
