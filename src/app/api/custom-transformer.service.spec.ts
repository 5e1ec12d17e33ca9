import { HttpHeaders, HttpResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { GorvelLocationService } from '../../core/api/gorvel-location.service';
import { CmsContent } from '../../core/models/cms-content.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { CustomTransformer } from './custom-transformer.service';

const location = vi.fn();

function build(builder: string, body: object): Promise<unknown> {
  TestBed.configureTestingModule({ providers: [{ provide: GorvelLocationService, useValue: { location } }] });
  const headers = new HttpHeaders({ 'ui-transformer': builder });
  return TestBed.inject(CustomTransformer).transform(new HttpResponse({ headers, body }));
}

test('loads the restaurant of a basket again half a second after a failure', async () => {
  vi.useFakeTimers();
  const restaurant = new Restaurant({ id: 101 });
  location.mockResolvedValueOnce(undefined).mockResolvedValueOnce(restaurant);
  const basket = build('basket', { id: 'b', vendorid: 101 });
  await vi.advanceTimersByTimeAsync(499);
  expect(location).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(1);
  expect(await basket).toMatchObject({ restaurant });
});

test('content is the first entry of the response', async () => {
  const page = await build('cmsData', { content: [{ ref: 'terms' }, { ref: 'other' }] });
  expect(page).toBeInstanceOf(CmsContent);
  expect(page).toMatchObject({ ref: 'terms' });
});
