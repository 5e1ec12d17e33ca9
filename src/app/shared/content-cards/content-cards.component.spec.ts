import { inputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { screenOf } from '../../../core/util/screen-fixture';
import { BrazeService } from '../../analytics/braze.service';
import { ContentCardView } from '../../analytics/content-card.model';
import { CustomNativeShellService } from '../custom-native-shell.service';
import { ContentCardsComponent } from './content-cards.component';

type Card = Partial<ContentCardView>;

async function open(cards: Card[], { steady = false, settled = signal(false), reserved = false } = {}) {
  const [cardUpdates, resume] = [new Subject<void>(), new Subject<void>()];
  const showContentCards = vi.fn(async () => ({ cards, carousel: false }));
  const went: string[] = [];
  const braze = { init: () => undefined, cardUpdates, showContentCards, logContentCardClick: () => went.push('click') };
  TestBed.configureTestingModule({
    providers: [
      { provide: BrazeService, useValue: braze },
      { provide: AppLifecycle, useValue: { resume } },
      { provide: CustomNativeShellService, useValue: { launchBrowser: (url: string) => went.push(`out ${url}`) } },
      { provide: Router, useValue: { navigateByUrl: (url: string) => went.push(url) } },
    ],
  });
  const bindings = [
    inputBinding('card', () => 'a-place'),
    inputBinding('steady', () => steady),
    inputBinding('settled', settled),
    inputBinding('reserved', () => reserved),
  ];
  const fixture = TestBed.createComponent(ContentCardsComponent, { bindings });
  await fixture.whenStable();
  return { ...screenOf(fixture), fixture, cardUpdates, resume, showContentCards, went };
}

test.each([
  ['home', '/'],
  ['/homepage', '/'],
  ['order/recent', '/order/recent'],
  ['http://example.com/', '/http://example.com/'],
  ['/menu?back=https://example.com/', '/menu?back=https://example.com/'],
  ['https://example.com/news', 'out https://example.com/news'],
])('a card with the link "%s" opens %s', async (link, target) => {
  const { tap, went } = await open([{ id: '1', title: 'News', link }]);
  await tap('News');
  expect(went).toEqual(['click', target]);
});

test('a card without a URL is not a link, and an empty card is hidden', async () => {
  const { element, text } = await open([{ id: '1', title: 'News' }, { id: '2' }]);
  expect(text()).toBe('News');
  expect(element.querySelector('a')).toBeNull();
});

const list = (...cards: Card[]) => ({ cards, carousel: false });

test('loads the cards again after a change or a return to the app, and keeps them after a failure', async () => {
  const { fixture, text, cardUpdates, resume, showContentCards } = await open([{ id: '1', title: 'One' }]);
  const shows = (title: string) => vi.waitFor(() => expect(text()).toBe(title));
  let resolveLate!: (late: ReturnType<typeof list>) => void;
  showContentCards.mockReturnValueOnce(new Promise((resolve) => (resolveLate = resolve)));
  cardUpdates.next();
  showContentCards.mockResolvedValueOnce(list({ id: '2', title: 'Two' }));
  resume.next();
  await shows('Two');

  showContentCards.mockRejectedValueOnce(new Error('offline'));
  resume.next();
  resolveLate(list({ id: '3', title: 'Too late' }));
  await new Promise((resolve) => setTimeout(resolve));
  await shows('Two');
  fixture.destroy();
  expect([cardUpdates.observed, resume.observed]).toEqual([false, false]);
});

test.each([
  ['a second', 2000, false],
  ['the content below', 0, true],
])('a steady place adds no cards after %s, but removes missing ones', async (_, later, isSettled) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const contentCard = {} as ContentCardView['contentCard'];
  const [mine, other] = [
    { id: '1', title: 'Mine', contentCard },
    { id: '2', title: 'New', contentCard },
  ];
  const settled = signal(false);
  const { element, fixture, cardUpdates, showContentCards } = await open([mine, other], { steady: true, settled });
  const count = () => element.querySelectorAll('.picture').length;
  await vi.waitFor(() => expect(count()).toBe(2));
  vi.setSystemTime(Date.now() + later);
  settled.set(isSettled);
  fixture.detectChanges();
  await new Promise((resolve) => setTimeout(resolve)); // until the page is visible
  showContentCards.mockResolvedValueOnce(list({ id: '3', title: 'Late' }, mine));
  cardUpdates.next();
  await vi.waitFor(() => expect(count()).toBe(1));
  expect(element.textContent).toContain('Mine');
});

test('reserves the room of the last cards until the first response', async () => {
  localStorage.setItem('offerRoom', '150');
  const { element, fixture, showContentCards } = await open([], { steady: true, reserved: true });
  await vi.waitFor(() => expect(element.style.minHeight).toBe(''));
  // Without cards, the next start reserves nothing.
  expect([showContentCards.mock.calls.length, localStorage.getItem('offerRoom')]).toEqual([1, '0']);
  fixture.destroy();
});
