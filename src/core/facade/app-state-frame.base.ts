import { inject, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { ApiHelper } from '../api/api-helper.service';
import { GorvelCMSService } from '../api/gorvel-cms.service';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { MemberSession } from '../api/member-session.service';
import { OloOrderingService } from '../api/olo-ordering.service';
import { OloIDPService } from '../identity/olo-idp.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { GorvelLoyaltyProvider } from '../providers/loyalty-provider';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { AppState, AppStateActionType as Type, ErrorRecord } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName, Dispatched, PayloadOf } from '../state/dispatcher';
import { EventStateActions } from '../state/event-state-actions.service';
import { RootState } from '../state/root.reducers';
import { Logger } from '../util/logger.service';
import { RefusalNumber, orderingFailure } from '../util/ordering-failure';
import { tellGuest } from './alerts';
import { AppStateSettersBase } from './app-state-setters.base';
import { Turns } from './in-turn.decorator';

/** A failed request, its body, or whatever else was thrown. */
type Failure = Record<string, unknown> & {
  num?: unknown;
  status?: unknown;
  code?: unknown;
  error?: { statusCode?: unknown } | null;
};

type AlertAnswer = (confirmed: boolean) => unknown;

/**
 * The part of `AppStateActions` that all operations share, with errors and alerts.
 *
 * An operation sends its request, puts the answer into the store and completes with the action. When it fails, the failure is
 * kept in the store and the caller gets the server's own words.
 */
export abstract class AppStateFrameBase extends AppStateSettersBase {
  protected readonly store = inject<Store<RootState>>(Store);
  protected readonly oloIDPService = inject(OloIDPService);
  protected readonly oloOrderingService: OloOrderingService = inject(OloOrderingService);
  protected readonly gorvelCMSService = inject(GorvelCMSService);
  protected readonly gorvelLocationService = inject(GorvelLocationService);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly apiHelper = inject(ApiHelper);
  protected readonly gorvelSSOProvider = inject(GorvelSSOProvider);
  protected readonly gorvelLoyaltyProvider = inject(GorvelLoyaltyProvider);
  protected readonly loggerService = new Logger('AppStateActions');
  /** The facade itself. Inside an operation that has its turn, `this` stands for that turn. */
  protected readonly outside: this = this;
  protected readonly turns = new Turns();
  protected readonly hasTurn: boolean = false;
  protected readonly session = inject(MemberSession);
  private readonly now = inject(AppStateSelectors).now;

  /** Ends the sign-in here and, unless `keepRemote` is set, on the server. */
  abstract clearAuthentication(keepRemote?: boolean): Promise<void>;

  /** The main slice at this moment. Read it afresh after each request. */
  protected get state(): AppState {
    return untracked(this.now);
  }

  getStore(): Store<RootState> {
    return this.store;
  }

  handleActionError(failure: unknown): void {
    this.dispatch(Type.SET_ERRORS, failure ? this.errorRecord(failure) : null);
    const hasEnded = (failure as Failure | null)?.num === RefusalNumber.SessionEnded;
    if (hasEnded) this.inBackground((facade) => facade.clearAuthentication());
  }

  clearErrors(): void {
    this.handleActionError(null);
  }

  appendError(entry: ErrorRecord | string): void {
    this.appendErrors([entry]);
  }

  appendErrors(entries: (ErrorRecord | string)[]): void {
    this.dispatch(Type.SET_ERRORS, [...[this.state.errors ?? []].flat(), ...entries]);
  }

  /** Shows what went wrong since the errors were last cleared, if anything did. */
  openModalWithErrors(title: string, subTitle?: string, button = 'OK'): void {
    const { errors } = this.state;
    if (!errors || (Array.isArray(errors) && !errors.length)) return;
    const text = this.getFormattedDescription(errors) as string[];
    void tellGuest(this, { title: title || 'Alert', text, isPlainText: true, button, subTitle });
  }

  getFormattedDescription(description: unknown): unknown[] {
    const asText = (value: unknown) => JSON.stringify(value, null, 2);
    const isRecord = (value: unknown) => typeof value === 'object' && value !== null;
    if (Array.isArray(description)) return description.map((line) => (isRecord(line) ? asText(line) : line));
    if (!isRecord(description)) return [description];
    const { error, message } = description as { error?: { message?: unknown }; message?: unknown };
    return [error?.message || message || asText(description)];
  }

  getErrorMessage(failure: unknown): string {
    return orderingFailure(failure).message;
  }

  getStatusCode(failure: unknown): number | undefined {
    const { error, status, code } = (failure ?? {}) as Failure;
    return (error?.statusCode || status || code || undefined) as number | undefined;
  }

  /** The ordering number of a failed request. */
  getSpecificErrorCode(failure: unknown): number {
    const { num } = orderingFailure((failure as Failure | null)?.error);
    return num === null ? 0 : this.extractErrorCode(`olo-${num}`);
  }

  extractErrorCode(text: string): number {
    return Number(text.slice(text.lastIndexOf('-') + 1));
  }

  /** Puts the answer of a request into the store. */
  protected async load<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    return this.dispatch(type, await this.recorded(request));
  }

  /** `load` for data of a member: when she has signed out meanwhile, the next person must not see it. */
  protected loadOwn<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    return this.session.putOwn(type, () => this.recorded(request));
  }

  /** Keeps the failure of a step in the store before the caller gets it. */
  protected async recorded<T>(step: () => Promise<T>): Promise<T> {
    try {
      return await step();
    } catch (failure) {
      return this.fail(failure);
    }
  }

  protected fail(failure: unknown): never {
    this.handleActionError(failure);
    throw bodyOf(failure);
  }

  /** For a step whose failure must not touch the rest. */
  protected async quietly<T>(step: () => Promise<T> | T): Promise<T | undefined> {
    try {
      return await step();
    } catch (failure) {
      this.loggerService.error('A step on the side failed', failure);
      return undefined;
    }
  }

  /** For what nobody waits for: it has no part in the turn that starts it, and its failure touches nothing. */
  protected inBackground(step: (facade: this) => unknown): void {
    void this.quietly(() => step(this.outside));
  }

  private errorRecord(failure: unknown): ErrorRecord {
    const statusCode = this.getStatusCode(failure);
    return {
      ...(typeof failure === 'object' ? failure : {}),
      error: {
        message: this.getErrorMessage(failure),
        ...(statusCode ? { statusCode } : {}),
        code: this.getSpecificErrorCode(failure),
      },
    };
  }

  // For other brands.

  /** One after another, each awaited. */
  async asyncForEach<T>(list: T[], step: (item: T, index: number, list: T[]) => unknown): Promise<void> {
    for (const [index, item] of list.entries()) await step(item, index, list);
  }

  /** `tellGuest` by position. What is left out stays empty: of the defaults of `AlertModalConfig` none holds here. */
  openAlertModalWith(
    title?: string | null,
    description?: unknown,
    button: string | null = 'OK',
    subTitle?: string | null,
    closeButton?: string | null,
    hasCloseButton?: boolean,
    hasFormField?: boolean,
    callback?: AlertAnswer | null,
    name?: string | null,
    once?: boolean,
    ionAlert?: boolean,
    cancelTriggersCallback?: boolean,
    forceIonAlert?: boolean,
    backdropDismiss?: boolean,
    canDismiss?: boolean,
    cssClass?: string | null,
    assetSrcPath?: string | null,
  ): void {
    this.openAlertModal(
      new AlertModalConfig({
        title: title || 'Alert',
        description: this.getFormattedDescription(description),
        button,
        subTitle,
        closeButton,
        hasCloseButton,
        hasFormField,
        callback,
        name,
        once,
        ionAlert,
        cancelTriggersCallback,
        forceIonAlert,
        backdropDismiss,
        canDismiss,
        cssClass,
        assetSrcPath,
      }),
    );
  }
}

/** What the server answered; a request that got no answer has only an event there. */
export function bodyOf(failure: unknown): unknown {
  const body = (failure as Failure | null | undefined)?.error;
  return body && !(body instanceof Event) ? body : failure;
}
