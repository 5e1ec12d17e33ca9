/*
 * Calls one service several times and reads the title and meta elements back from the test's
 * document, to show that nothing remains from the page before. Only the page view event is mocked.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { EventStateActions } from '../state/event-state-actions.service';
import { SeoService } from './seo.service';

test('each page replaces the data that the previous one had for search engines', () => {
  const pageViewed = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: EventStateActions, useValue: { pageViewed } }] });
  const seo = TestBed.inject(SeoService);
  const route = (data: object) => ({ snapshot: { data } }) as ActivatedRoute;
  // Ignores other meta elements, which the test environment may have.
  const described = () =>
    [...document.querySelectorAll<HTMLMetaElement>('meta[name]')]
      .filter(({ name }) => ['description', 'keywords', 'robots'].includes(name))
      .map(({ name, content }) => `${name}=${content}`);
  const bag = route({ title: 'Your Bag', metatags: { robots: '' } });

  // `false` sends no page view, so the two expected below come from `addSeoData` alone.
  seo.setCustomMetaData({ title: 'Order Online', description: 'Food', keywords: 'a, b', robots: 'index' }, false);
  expect([document.title, ...described()]).toEqual([
    'Order Online',
    'description=Food',
    'keywords=a, b',
    'robots=index',
  ]);

  seo.addSeoData(bag);
  seo.addSeoData(bag);
  // An empty text still creates its element, hence "robots=". The description and keywords are
  // removed, not emptied.
  expect([document.title, ...described()]).toEqual(['Your Bag', 'robots=']);
  expect(pageViewed.mock.calls).toMatchObject([[{ title: 'Your Bag', url: '/' }], [{ title: 'Your Bag', url: '/' }]]);
  // Three updates have run by now, but the marker is added only once.
  expect(document.querySelectorAll('#page-loaded')).toHaveLength(1);

  seo.addSeoData(route({}));
  // A route without a title or meta data clears both.
  expect([document.title, ...described()]).toEqual(['']);
});
