import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, facadeWith } from '../../core/facade/facade-fixture';
import { FinderService } from '../../core/locations/finder.service';
import { PlacePrediction } from '../../core/models/geocode.model';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { Outline } from '../shell/outline.service';
import { CustomLocationSearchComponent } from './custom-location-search.component';

const hit = (formatted_address: string) =>
  new PlacePrediction({ formatted_address, geometry: { location: { lat: 39, lng: -84 } } } as object);
const PAUSE = 500;

function open(answers: Answers = {}, inputs: Record<string, unknown> = {}) {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), provideRouter([]), FinderService],
  });
  const placesSearch = vi.fn(async (text: string): Promise<unknown> => [hit(`${text}, OH`)]);
  facadeWith({ placesSearch, geocodeSearch: [], search: [], ...answers });
  const fixture = TestBed.createComponent(CustomLocationSearchComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const box = fixture.componentInstance;
  const places: (string | undefined)[] = [];
  const { selectedGeolocationPosition } = TestBed.inject(FinderService);
  selectedGeolocationPosition.subscribe((place) => place && places.push(place.address));
  return {
    box,
    places,
    placesSearch,
    asked: () => placesSearch.mock.calls.map(([text]) => text),
    hits: () => box.searchResults().map(({ address }) => address),
    type: (text: string, pause = PAUSE) => {
      box.searchStringValue.set(text);
      box.locationSearch();
      return vi.advanceTimersByTimeAsync(pause);
    },
    field: () => {
      fixture.detectChanges();
      return (fixture.nativeElement as HTMLElement).querySelector('input')!;
    },
    setInput: (name: string, value: unknown) => fixture.componentRef.setInput(name, value),
  };
}

beforeEach(() => vi.useFakeTimers());

test('searches once after a pause, and not again for the same text', async () => {
  const { type, asked, hits, box } = open();
  await type('Day', 200);
  await type('Dayt', 200);
  await type('Day');
  await type('Days', 100);
  await type('Day');
  expect([asked(), hits(), box.searching()]).toEqual([['Day'], ['Day, OH'], false]);
  box.clearSearch();
  await type('Day');
  expect(hits()).toEqual(['Day, OH']);
});

test('searches the same text again after a failure, and after the page has cleared the field', async () => {
  const { type, box, hits, placesSearch, setInput } = open({}, { currentTab: 'delivery' });
  placesSearch.mockRejectedValueOnce(new Error('offline'));
  await type('Day');
  expect(box.outcome()).toBe('failed');
  box.submit();
  await vi.advanceTimersByTimeAsync(PAUSE);
  expect(hits()).toEqual(['Day, OH']);
  setInput('searchFirst', { text: '' });
  await vi.advanceTimersByTimeAsync(10);
  await type('Day');
  expect(hits()).toEqual(['Day, OH']);
});

test('an older response doesn’t replace a newer one, and the search works after a failure', async () => {
  const answer = (text: string) =>
    text === 'slow' ? new Promise((resolve) => setTimeout(() => resolve([hit('slow')]), 2 * PAUSE)) : [hit(text)];
  const { type, hits, box } = open({ placesSearch: (text: string) => (text === 'bad' ? new Error() : answer(text)) });
  await type('slow');
  await type('quick');
  await vi.advanceTimersByTimeAsync(2 * PAUSE);
  expect(hits()).toEqual(['quick']);
  await type('bad');
  expect([hits(), box.searching(), box.outcome()]).toEqual([[], false, 'failed']);
  await type('good');
  expect([hits(), box.outcome()]).toEqual([['good'], null]);
});

test('chooses the first place for a text from the page, also for the same text again', async () => {
  const { places, setInput, box } = open({}, { searchFirst: { text: 'Dayton' } });
  await vi.advanceTimersByTimeAsync(10);
  setInput('searchFirst', { text: 'Dayton' });
  await vi.advanceTimersByTimeAsync(10);
  expect([places, box.searchStringValue()]).toEqual([['Dayton, OH', 'Dayton, OH'], 'Dayton, OH']);
});

test('keeps a text from the URL if the guest has not typed in the field of index.html', () => {
  document.body.insertAdjacentHTML('beforeend', '<div id="outline"><input /></div>');
  const { field } = open({}, { searchFirst: 'Dayton' });
  expect(field().value).toBe('Dayton');
  TestBed.inject(Outline).remove();
  expect(field().value).toBe('Dayton');
});

test('loads a place without coordinates, with the token of its suggestions', async () => {
  const placesDetail = vi.fn(() => new Error('offline'));
  const { box, type, placesSearch } = open({ placesDetail });
  placesSearch.mockResolvedValueOnce([new PlacePrediction({ description: 'Dayton', place_id: 'p1' } as object)]);
  await type('Dayton');
  void box.selectItem(box.searchResults()[0]);
  await type('Salem', PAUSE / 2);
  // The result of this request doesn't affect the new text.
  expect([box.searching(), box.outcome()]).toEqual([true, null]);
  await vi.advanceTimersByTimeAsync(PAUSE);
  const [first, second] = (placesSearch.mock.calls as unknown[][]).map(([, token]) => token);
  expect(placesDetail.mock.calls).toEqual([['p1', first]]);
  expect(second).not.toBe(first);
});

test.each([
  ['carryout', 'Dayton, OH', 'pickup'],
  ['delivery', 'delivery', 'delivery'],
])('on the %s tab a choice is recorded as "%s"', async (currentTab, term, orderType) => {
  const { box } = open({}, { currentTab });
  const record = vi.spyOn(TestBed.inject(EventStateActions), 'locationSearched');
  await box.selectItem(hit('Dayton, OH'));
  expect(record.mock.calls[0][0]).toMatchObject({ term, orderType });
});
