/*
 * Plays the three ways a check can end against a fake `turnstile` global, and expects the right
 * outcome and no overlay left behind each time.
 */
import { TestBed } from '@angular/core/testing';
import { TemplateService } from '../util/template.service';
import { TurnstileFailure, TurnstileOverlay } from './turnstile-overlay.service';

type Options = { callback: (token: string, cleared: boolean) => void; 'error-callback': (error: string) => void };

test.each<[string, (options: Options) => void, unknown]>([
  ['is passed', ({ callback }) => callback('token', true), undefined],
  ['gives no clearance', ({ callback }) => callback('token', false), new Error('Unable to obtain pre-clearance')],
  ['breaks', (options) => options['error-callback']('300030'), new TurnstileFailure('300030')],
])('removes the overlay when the check %s', async (_, end, failure) => {
  const loadScript = vi.fn().mockResolvedValue({ loaded: true });
  TestBed.configureTestingModule({ providers: [{ provide: TemplateService, useValue: { loadScript } }] });
  const shown = () => document.querySelector('#turnstile_widget');
  // The mocked `loadScript` defines nothing, so the global must exist before `obtainClearance`
  // looks for it.
  vi.stubGlobal('turnstile', {
    render(_container: string, options: Options) {
      // The widget needs its container in the page by the time `render` runs.
      expect(shown()).not.toBeNull();
      end(options);
    },
  });
  // Turns a rejection into a value, so one comparison covers success, which gives `undefined`, and
  // both failures.
  const outcome = await TestBed.inject(TurnstileOverlay)
    .obtainClearance()
    .catch((error: unknown) => error);
  expect(outcome).toEqual(failure);
  expect(shown()).toBeNull();
});
