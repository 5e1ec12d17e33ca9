/*
 * Checks when the tag manager's script is loaded and when its records may be deleted. Plain
 * objects stand in for the router and the template service, but the page's address and data layer
 * are real and shared by both tests.
 */
import { Subject } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { clearDataLayer, pushToDataLayer, startTagManager } from './tag-manager';

test.each(['/oauth/callback?code=s3cret&state=1', '/account#id_token=t0ken'])(
  'the tag manager reports the URL, so it is not loaded while the URL is %s',
  (address) => {
    Object.assign(CoreEnvironment, { tagManagerIds: ['GTM-1'] });
    const events = new Subject<never>();
    const loadScript = vi.fn();
    const goTo = (url: string) => {
      // The address must change before the event, because the filter reads the page's address when
      // the event arrives.
      history.replaceState(null, '', url);
      events.next(undefined as never);
    };
    goTo(address);
    startTagManager({ scripts: {}, loadScript }, { events });
    expect(loadScript).not.toHaveBeenCalled();
    goTo('/menu#content');
    goTo('/order/my-bag');
    expect(loadScript).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('?id=GTM-1'));
  },
);

test('records are deleted only after each container has read them', () => {
  Object.assign(CoreEnvironment, { tagManagerIds: ['GTM-1'], tagManagerScriptUrl: '/gtm.js' });
  const script = { loaded: false, arrival: Promise.resolve(true) };
  const templates = { scripts: { '/gtm.js?id=GTM-1': script } };
  const page = window as { dataLayer?: object[] };
  // Starts with an empty list, because the test above leaves its start record in the same window.
  page.dataLayer = [];
  pushToDataLayer({ event: 'purchase' });
  clearDataLayer(templates);
  expect(page.dataLayer).toHaveLength(1);
  script.loaded = true;
  clearDataLayer(templates);
  expect(page.dataLayer).toEqual([]);
});
