import { HttpErrorResponse } from '@angular/common/http';
import { inject, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { defer } from 'rxjs';
import { ApiHelper } from '../api/api-helper.service';
import { GorvelCMSService } from '../api/gorvel-cms.service';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { OloOrderingService } from '../api/olo-ordering.service';
import { ResponseCache } from '../api/response-cache.service';
import { OloIDPService } from '../identity/olo-idp.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { GorvelLoyaltyProvider, LoyaltyProvider } from '../providers/loyalty-provider';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName } from '../state/dispatcher';
import { rootReducers } from '../state/root.reducers';
import { storeConfig } from '../state/store-config';
import { AppStateActions } from './app-state-actions.service';

type Clients =
  | OloOrderingService
  | GorvelLocationService
  | GorvelCMSService
  | OloIDPService
  | LoyaltyProvider
  | GorvelSSOProvider
  | ApiHelper;
type NamesOf<Client> = Client extends unknown ? keyof Client : never;

/**
 * The results of the clients by operation. Functions are called with the arguments, errors are thrown. `Own` are the
 * additional clients of a brand's facade.
 */
export type Answers<Own = never> = { [Operation in NamesOf<Clients | Own>]?: unknown };

const SETTINGS: Settings = { supportsAPIv5: true, loyaltyProvider: 'PUNCHH', punchh: true, loggerLevels: [] };

export const restaurant = (id: number, data: Partial<Restaurant> = {}) =>
  new Restaurant({ id, utcoffset: -5, canpickup: true, supportsbaskettransfers: true, ...data });

export const basketAt = (vendorid: number, data: object = {}) => new Basket({ id: 'b1', vendorid, ...data });

/** The token has a hyphen, so that no random id in storage contains it. */
export const member = (data: object = {}) =>
  new User({ email: 'ann@example.com', authToken: { token: 'tk-1', expiresAt: 1 }, ...data });

/** A refusal of the platform, with its number. */
export function refusal(num: number, message = 'No.', status = 400): HttpErrorResponse {
  return new HttpErrorResponse({ status, error: { num, message, error: { num, message } } });
}

export function offline(): HttpErrorResponse {
  return new HttpErrorResponse({ status: 0, error: new ProgressEvent('error') });
}

/** Simulates the guest. `alerts()` lists the shown alerts, `answer` taps a button of the last one. */
export function guestWithAlerts() {
  const shown: AlertModalConfig[] = [];
  return {
    /** For a facade that the test creates itself. */
    openAlertModal: (config: AlertModalConfig) => void shown.push(config),
    alerts: () => shown,
    answer: (confirmed: boolean) => shown.at(-1)!.callback!(confirmed),
  };
}

/**
 * Creates the facade with simulated clients. `sent` lists their operations in order, `alerts()` the shown alerts, and
 * `answer(true)` confirms the last alert.
 */
export function facadeWith<T extends AppStateActions = AppStateActions, Own = never>(
  answers: Answers<Own> = {},
  settings: Settings = {},
  facade?: Type<T>,
  ownClients: Type<Own>[] = [],
) {
  Object.assign(CoreEnvironment, SETTINGS, settings);
  const sent: string[] = [];
  const usual: Answers = {
    location: (id: number) => restaurant(id),
    menu: ({ id }: Restaurant) => new Menu({ id }),
    getBasket: (basket: Basket) => new Basket(basket),
  };
  const client = clientWith({ ...usual, ...answers }, sent);
  const clients = [
    OloOrderingService,
    GorvelLocationService,
    GorvelCMSService,
    OloIDPService,
    GorvelLoyaltyProvider,
    ...ownClients,
  ];
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers, storeConfig),
      ...clients.map((provide) => ({ provide, useValue: client })),
      { provide: GorvelSSOProvider, useValue: Object.assign(Object.create(client), { getProvider: () => 'GORVEL' }) },
      { provide: ApiHelper, useFactory: () => apiHelper(client['gorvelRequest']) },
    ],
  });
  const actions = TestBed.inject<AppStateActions>(facade ?? AppStateActions) as T;
  const { now } = TestBed.inject(AppStateSelectors);
  const store = actions.getStore();
  const { openAlertModal, alerts, answer } = guestWithAlerts();
  store.select(({ appState }) => appState.alertContent).subscribe((config) => config && openAlertModal(config));
  return {
    actions,
    now,
    sent,
    alerts,
    answer,
    dispatch: (type: ActionName, payload: unknown) => store.dispatch({ type, payload }),
  };
}

/** Creates the facade with a basket at restaurant 101. */
export function facadeWithBasket(answers: Answers, data: object = {}) {
  const facade = facadeWith(answers, { disableValidationOnDiscounts: true });
  facade.dispatch('SET_BASKET', basketAt(101, { restaurant: restaurant(101), ...data }));
  return facade;
}

function clientWith(
  answers: Record<string, unknown>,
  sent: string[],
): Record<string, (...args: unknown[]) => Promise<unknown>> {
  const operation =
    (name: string) =>
    async (...args: unknown[]) => {
      sent.push(name);
      const answer = answers[name];
      const result = typeof answer === 'function' ? await answer(...args) : answer;
      if (result instanceof Error || result instanceof HttpErrorResponse) throw result;
      return result;
    };
  return new Proxy({}, { get: (_, name: string) => operation(name) });
}

function apiHelper(request: (options: unknown) => Promise<unknown>) {
  const answers = inject(ResponseCache);
  return { clearResponses: () => answers.clear(), gorvelRequest: (options: unknown) => defer(() => request(options)) };
}
