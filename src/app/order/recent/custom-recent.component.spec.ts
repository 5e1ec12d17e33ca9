/*
 * Tests the page of recent orders against a facade with prepared answers. A shared function builds
 * the page, signs in a user or a guest and enters the page as the router outlet would. The tests
 * then compare card titles and texts, mostly inside waitFor, because lists arrive asynchronously
 * and need another settle before they are on screen.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, facadeWith, member, offline, restaurant } from '../../../core/facade/facade-fixture';
import { FavoriteOrder } from '../../../core/models/favorite-order.model';
import { Order } from '../../../core/models/order.model';
import { User } from '../../../core/models/user.model';
import { SeoService } from '../../../core/shell/seo.service';
import { dayjs } from '../../../core/util/date';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { MParticleService } from '../../analytics/mparticle.service';
import { CustomRecentComponent } from './custom-recent.component';

const place = restaurant(101, { slug: 'main-street', name: 'Main Street' });

/** Returns an order for each entry of `daysAgo`. */
const placed = (daysAgo: number[], status = 'Completed') =>
  daysAgo.map((days, index) => {
    // Dates count back from today, so the ages stay the same whenever the tests run. Each product
    // name carries the age, which lets a title show which order it belongs to.
    const timeplaced = dayjs().subtract(days, 'day').format('YYYYMMDD HH:mm');
    const products = [{ name: `Meal ${days}`, quantity: 1 }];
    return new Order({ id: `o${index}`, vendorid: 101, status, timeplaced, products, restaurant: place } as object);
  });

async function open(answers: Answers = {}, user: User | null = member()) {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { data: {} } } },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
      { provide: CustomAnalyticsService, useValue: {} },
      { provide: MParticleService, useValue: {} },
    ],
  });
  // The answers of a test come last, so they replace the empty defaults.
  const lists = { recent: [], favoriteOrders: [], getSavedProducts: { savedproducts: [] }, ...answers };
  const facade = facadeWith(lists);
  // The user must be in the state before the page is entered, because loading depends on whether
  // there is a member.
  facade.dispatch('AUTHENTICATE', user);
  const fixture = TestBed.createComponent(CustomRecentComponent);
  const page = fixture.componentInstance;
  const screen = screenOf(fixture);
  // Ionic calls this hook from its router outlet. The fixture has none, so the test has to call
  // it.
  page.ionViewWillEnter();
  const titles = () => [...screen.element.querySelectorAll('h3')].map((title) => title.textContent?.trim());
  return { ...facade, ...screen, page, titles };
}

const NONE = /no_recent_orders/;

test('says that there are no orders only after they are loaded', async () => {
  // The facade gets a function that reads this variable on every request, so a later assignment
  // changes the next answer.
  let answer: unknown = offline();
  const { text, tap, settle, titles, page } = await open({ recent: () => answer });
  expect(text()).not.toMatch(NONE);
  await vi.waitFor(async () => {
    await settle();
    expect(text()).toContain('Your orders did not load');
  });
  expect(text()).not.toMatch(NONE);

  answer = placed([1]);
  await tap('Try Again');
  await vi.waitFor(async () => {
    await settle();
    expect(titles()).toEqual(['Meal 1']);
  });

  // A failed refresh must keep the cards that are already there and must not replace them with the
  // failure notice.
  answer = offline();
  page.doRefresh();
  await vi.waitFor(() => expect(page.loading.hasFailed()).toBe(true));
  await settle();
  expect([titles(), text().includes('did not load')]).toEqual([['Meal 1'], false]);
});

test.each([
  ['seven orders', placed([1, 2, 3, 4, 5, 100, 101]), ['Meal 1', 'Meal 2', 'Meal 3', 'Meal 4', 'Meal 5']],
  ['six orders', placed([1, 2, 3, 4, 89, 100]), ['Meal 1', 'Meal 2', 'Meal 3', 'Meal 4', 'Meal 89']],
])('of %s, shows the recent ones, then the favourites, newest first', async (_, recent, expected) => {
  // The ids differ in length to prove a numeric sort: 100, 12, 9. Sorted as text in descending
  // order, they would be 9, 12, 100.
  const favorites = [9, 100, 12].map((id) => new FavoriteOrder({ id, name: `Usual ${id}`, products: [] }));
  const { titles, settle } = await open({ recent, favoriteOrders: favorites });
  await vi.waitFor(async () => {
    await settle();
    expect(titles()).toEqual([...expected, 'Usual 100', 'Usual 12', 'Usual 9']);
  });
});

test('each visit loads the points, but ignores the cache of orders only while one is prepared', async () => {
  const forced: boolean[] = [];
  // Records the force flag of each request, then returns an order in progress through the comma
  // operator.
  const answers = { recent: (_: unknown, force: boolean) => (forced.push(force), placed([0], 'In Progress')) };
  const { page, titles, settle, actions } = await open(answers);
  await vi.waitFor(async () => {
    await settle();
    expect(titles()).toEqual(['Meal 0']);
  });
  // The spy starts after the first visit, so the single call expected below belongs to the second
  // one.
  const points = vi.spyOn(actions, 'getPunchhUser').mockResolvedValue(null);
  page.ionViewWillLeave();
  page.ionViewWillEnter();
  expect(points).toHaveBeenCalledOnce();
  // The page reports the end of a refresh by calling complete, which the promise turns into
  // something to wait for.
  const back = new Promise<void>((resolve) => page.doRefresh({ complete: resolve }));
  await back;
  // The first visit may use the cache. The second may not, because an order is in progress, and
  // neither may the pulled refresh.
  expect(forced).toEqual([false, true, true]);
});

test('invites a guest to join, and links to the menu for a member without orders', async () => {
  const { text, control, dispatch, settle } = await open({}, null);
  expect(text('h1')).toBe('Ah, nothing here yet!');
  expect(control('Join Now').getAttribute('href')).toBe('/account/signup');

  // The menu link needs a location: its slug "main-street" becomes part of the expected URL.
  dispatch('SET_LOCATION', place);
  dispatch('AUTHENTICATE', member());
  await vi.waitFor(async () => {
    await settle();
    expect(text()).toMatch(NONE);
  });
  expect(control('Click to start new order.').getAttribute('href')).toBe('/location/main-street/menu');
});
