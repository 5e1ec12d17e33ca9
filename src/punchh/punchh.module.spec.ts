/*
 * Checks that `PunchhModule` works on top of the core module: its providers take the place of the
 * core's, while its interceptors join those already there.
 */
import { HTTP_INTERCEPTORS } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { GorvelCoreModule } from '../core/core.module';
import { GorvelIDPService } from '../core/identity/gorvel-idp.service';
import { GorvelLoyaltyProvider } from '../core/providers/loyalty-provider';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { rootReducers } from '../core/state/root.reducers';
import { PunchhLoyaltyService } from './punchh-loyalty.service';
import { PunchhModule } from './punchh.module';

@Injectable()
class First {}

@Injectable()
class Second {}

test('the library replaces the core’s defaults, and adds its interceptors', () => {
  const httpInterceptors = [First, Second] as never[];
  // The import order matters, since for the same token the providers of the later module win.
  TestBed.configureTestingModule({
    imports: [
      GorvelCoreModule.forRoot({ environment: {} }),
      PunchhModule.forRoot({ ssoProvider: GorvelIDPService, httpInterceptors }),
    ],
    providers: [provideStore(rootReducers), provideTranslateService()],
  });
  expect(TestBed.inject(GorvelSSOProvider)).toBe(TestBed.inject(GorvelIDPService));
  expect(TestBed.inject(GorvelLoyaltyProvider)).toBe(TestBed.inject(PunchhLoyaltyService));
  const all = TestBed.inject(HTTP_INTERCEPTORS);
  // The two interceptors come last, in the reverse of the order in which they were passed.
  expect(all.slice(-2)).toEqual([expect.any(Second), expect.any(First)]);
  // More than two entries show that the core's interceptors are still registered.
  expect(all.length).toBeGreaterThan(2);
});
