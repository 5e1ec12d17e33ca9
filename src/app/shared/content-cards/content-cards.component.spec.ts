import { inputBinding } from '@angular/core';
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

async function open(cards: Card[], { steady = false, reserved = false } = {}) {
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

/** Gives each card a height of 100 px for each word of its title. */
function drawCards() {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const before = this.previousElementSibling?.getBoundingClientRect().bottom ?? 0;
    return new DOMRect(0, before, 300, 100 * this.textContent.trim().split(' ').length);
  });
}

test('new cards in a steady place need its room, or wait until the guest returns', async () => {
  drawCards();
  const contentCard = {} as ContentCardView['contentCard'];
  const news = (title: string) => ({ id: title, title, contentCard });
  const { element, text, fixture, cardUpdates, resume, showContentCards } = await open([news('Old news')], {
    steady: true,
  });
  const nextTask = () => new Promise((resolve) => setTimeout(resolve));
  const update = async (event: Subject<void>, ...cards: Card[]) => {
    await nextTask(); // until the guest may see the page
    showContentCards.mockResolvedValueOnce(list(...cards));
    event.next();
    await nextTask();
    await fixture.whenStable();
    return [text(), element.style.minHeight];
  };
  expect(await update(cardUpdates, news('New'))).toEqual(['New', '200px']);
  expect(await update(cardUpdates, news('New'), news('Much more news'))).toEqual(['New', '200px']);
  expect(await update(cardUpdates, news('Much more news'))).toEqual(['', '200px']);
  expect(await update(resume, news('Much more news'))).toEqual(['Much more news', '300px']);
  // Newer cards may follow, so the room stays for one more visit.
  expect(await update(resume)).toEqual(['', '300px']);
  expect(await update(cardUpdates, news('Last news'))).toEqual(['Last news', '300px']);
});

test('reserves the room of the last cards until the first response', async () => {
  drawCards();
  localStorage.setItem('offerRoom', '150');
  const { element, fixture, showContentCards } = await open([{ id: '1', title: 'News' }], {
    steady: true,
    reserved: true,
  });
  expect([element.style.minHeight, element.className]).toEqual(['150px', '']);
  expect([showContentCards.mock.calls.length, localStorage.getItem('offerRoom')]).toEqual([1, '100']);
  fixture.destroy();
});
