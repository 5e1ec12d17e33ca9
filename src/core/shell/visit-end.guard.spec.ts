import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router, provideRouter } from '@angular/router';
import { filter } from 'rxjs';
import { facadeWith, member } from '../facade/facade-fixture';
import { CoreEnvironment } from '../settings/core-environment';
import { AuthenticatedGuard } from './authenticated.guard';
import { visitEndGuard } from './visit-end.guard';

@Component({ template: '' })
class Page {}

test.each([
  ['/account/settings', '/'],
  ['/account/login?from=order', '/account/login?from=order'],
])('after an order at a kiosk, %s opens %s, and no tap opens a member’s page', async (tapped, opened) => {
  CoreEnvironment.isKiosk = true;
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'order/confirmation', component: Page, canDeactivate: [visitEndGuard] },
        { path: 'account/settings', component: Page, canActivate: [AuthenticatedGuard] },
        { path: '**', component: Page },
      ]),
    ],
  });
  const { dispatch, now } = facadeWith();
  dispatch('AUTHENTICATE', member());
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/order/confirmation');
  const pages: string[] = [];
  router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(({ url }) => {
    pages.push(url);
    // An impatient guest taps again, as soon as the next page is there.
    if (pages.length === 1) void router.navigateByUrl('/account/settings');
  });
  await router.navigateByUrl(tapped);
  await vi.waitFor(() => expect([pages.at(-1), router.currentNavigation()]).toEqual(['/', null]));
  expect(pages[0]).toBe(opened);
  expect(pages).not.toContain('/account/settings');
  expect(now().authentication).toBeNull();
});
