import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { pause } from '../util/pause';
import { untilArrived } from './stay-check';

test('after a second tap on a link, waits for the second navigation', async () => {
  const canActivate = [() => pause().then(() => false)];
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [], canActivate }])] });
  const router = TestBed.inject(Router);
  void router.navigateByUrl('/order/my-bag');
  const arrived = untilArrived(router).then(() => router.currentNavigation());
  void router.navigateByUrl('/order/my-bag');
  expect(await arrived).toBeNull();
});
