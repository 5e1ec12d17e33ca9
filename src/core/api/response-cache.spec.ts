/*
 * Checks on a fake clock that storing a model clears out old entries, but spares an old model
 * whose response is still valid.
 */
import { HttpHeaders, HttpResponse } from '@angular/common/http';
import { ResponseCache } from './response-cache.service';

const MINUTE = 60_000;

describe('ResponseCache', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('deletes outdated responses and models, and keeps the models of valid responses', () => {
    const cache = new ResponseCache();
    const keep = (key: string, minutes: number) => {
      const response = new HttpResponse({ headers: new HttpHeaders({ 'ui-cache-key': key }) });
      cache.set(key, key);
      cache.answers.set(`/${key}`, { response, expires: Date.now() + minutes * MINUTE });
    };
    keep('menu', 10);
    keep('basket', 0);
    vi.advanceTimersByTime(2 * MINUTE);
    // This `set` triggers the sweep at minute 2. The basket's response expired at minute 0 and its
    // extra minute is over, so both its entries go. The menu's model is just as old, but its
    // response lasts until minute 10.
    keep('order', 0);
    expect(['menu', 'basket', 'order'].map((key) => cache.get(key))).toEqual(['menu', undefined, 'order']);
    expect([...cache.answers.keys()]).toEqual(['/menu', '/order']);
  });
});
