import { HttpBackend } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { vi } from 'vitest';
import { GorvelCoreModule } from '../../core/core.module';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { GorvelIDPService } from '../../core/identity/gorvel-idp.service';
import { BasketChoice, BasketProduct } from '../../core/models/basket-product.model';
import { ProductService } from '../../core/shell/product.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { rootReducers } from '../../core/state/root.reducers';
import { storeConfig } from '../../core/state/store-config';
import { TestPlatform } from '../../core/util/local-platform-fixture';
import { MINUTE, SECOND } from '../../core/util/within';
import { PunchhLoyaltyService } from '../../punchh/punchh-loyalty.service';
import { OUTER_INTERCEPTORS } from '../api/interceptors';
import { Environment } from '../settings/environment';
import { CustomAppStateActions } from './custom-app-state-actions.service';

/** Options of a test that makes many trials, which take longer on a busy machine. */
export const MANY_TRIALS = { timeout: 600 * SECOND };

/**
 * Empties the storage and starts a simulated clock. First ends the last one, because its timers would keep the last app
 * in memory.
 */
export function resetDevice(now: string): void {
  localStorage.clear();
  sessionStorage.clear();
  vi.useRealTimers();
  vi.useFakeTimers({ now: new Date(now) });
}

export type TestApp = ReturnType<typeof openApp>;

/** Starts the brand's app without its screens, for the platform at this URL. */
export function openApp({ root }: TestPlatform) {
  const core = GorvelCoreModule.forRoot({
    environment: Object.assign(Environment, { apiBaseUrl: `${root}/api`, loggerLevels: [] }),
    ssoProvider: GorvelIDPService,
    loyaltyProvider: PunchhLoyaltyService,
    httpInterceptors: OUTER_INTERCEPTORS,
  });
  TestBed.configureTestingModule({
    imports: [core],
    providers: [
      provideStore(rootReducers, storeConfig),
      provideTranslateService(),
      { provide: AppStateActions, useExisting: CustomAppStateActions },
    ],
  });
  return { actions: TestBed.inject(AppStateActions), now: TestBed.inject(AppStateSelectors).now };
}

/** Restarts the app in simulated time, like a reload after `minutes`. Storage stays. */
export function reopenApp(platform: TestPlatform, backend: HttpBackend, minutes = 0): TestApp {
  TestBed.resetTestingModule();
  const now = Date.now();
  vi.clearAllTimers(); // This also resets the time.
  vi.setSystemTime(now + minutes * MINUTE);
  // Ionic's `Platform` never stops listening to the document, which would keep each closed app in memory.
  const platformOfIonic = { provide: Platform, useValue: { is: () => false } };
  TestBed.configureTestingModule({ providers: [{ provide: HttpBackend, useValue: backend }, platformOfIonic] });
  return openApp(platform);
}

/** Creates a line for a product of the selected restaurant, with the first option of each group. */
export async function createLine({ actions, now }: TestApp, name: string): Promise<BasketProduct> {
  const { selectedLocation, selectedMenu } = now();
  const product = ProductService.findProductByProperty('name', name, selectedMenu)!;
  const groups = await actions.getModifiers(selectedLocation!, product);
  const choices = groups.map(({ options }) => new BasketChoice({ choiceid: options[0].id, quantity: 1 }));
  return new BasketProduct({ productid: product.id, quantity: 1, choices });
}
