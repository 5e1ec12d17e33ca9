/*
 * Follows the banner with fake timers from its place in the page through the queued call to its
 * hiding.
 */
import { AppsFlyerWebBanner } from './appsflyer-web-banner';

test('creates the banner before the app, and hides it after 15 seconds with the script loaded meanwhile', () => {
  vi.useFakeTimers();
  const app = document.body.appendChild(document.createElement('app-root'));
  AppsFlyerWebBanner.show('key');
  const place = app.previousElementSibling?.querySelector('#af-banner-container');
  expect(place?.childElementCount).toBe(0);

  const page = window as { AF?: (() => void) & { q?: unknown[][]; id?: object } };
  expect(page.AF?.id).toEqual({ banners: { key: 'key' } });
  const shown = ['banners', 'showBanner', { bannerContainerQuery: '#af-banner-container' }];
  // Each queued call begins with the time at which it was made.
  expect(page.AF?.q).toEqual([[expect.any(Number), ...shown]]);

  // Replaces the queueing function, as the loaded script would. The later call must reach this
  // one.
  const script = vi.fn();
  page.AF = script;
  vi.advanceTimersByTime(14_999);
  expect(script).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(script).toHaveBeenCalledExactlyOnceWith('banners', 'hideBanner');
  // Later tests share the document and `window`.
  app.previousElementSibling?.remove();
  app.remove();
  delete page.AF;
});
