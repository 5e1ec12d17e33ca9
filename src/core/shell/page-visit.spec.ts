/*
 * Checks that the end of a visit rejects waiting work with `PageLeft`, and that `PageWork` doesn't
 * count this as a failure.
 */
import { switchMap } from 'rxjs';
import { PageLeft, PageVisit, PageWork } from './page-visit';

test('leaving the page ends pending work, which isn’t a failure', async () => {
  const visit = new PageVisit();
  const work = new PageWork(visit, switchMap);
  const steps: string[] = [];
  work.begin(async () => {
    try {
      // This promise never settles, so only `visit.end()` can end the wait.
      await visit.until(new Promise(() => undefined));
      steps.push('went on');
    } finally {
      steps.push('the refresher goes back');
    }
  });
  const answer = visit.until(new Promise(() => undefined));
  visit.end();
  await expect(answer).rejects.toBeInstanceOf(PageLeft);
  // The rejection skips the step after `until`, but `finally` still runs.
  expect(steps).toEqual(['the refresher goes back']);
  expect([work.isRunning(), work.hasFailed()]).toEqual([false, false]);
});

test('work that continues after the guest has left ends at its next step, until they enter the page again', async () => {
  const visit = new PageVisit();
  // Ends the visit before anything waits, so the rejection must come from the stored `isOver`, not
  // from the event.
  visit.end();
  await expect(visit.until(Promise.resolve('loaded'))).rejects.toBeInstanceOf(PageLeft);
  visit.begin();
  await expect(visit.until(Promise.resolve('loaded'))).resolves.toBe('loaded');
});
