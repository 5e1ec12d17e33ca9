import { deferToNextTurn } from './defer-to-next-turn.decorator';

class Search {
  chosen = '';

  @deferToNextTurn()
  choose(place: string) {
    this.chosen = place;
  }
}

test('runs the method later, with its arguments', () => {
  vi.useFakeTimers();
  const search = new Search();
  search.choose('Dayton');
  expect(search.chosen).toBe('');
  vi.runAllTimers();
  expect(search.chosen).toBe('Dayton');
});
