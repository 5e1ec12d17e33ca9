import { NgZone, inject, untracked } from '@angular/core';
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
import { RefusalNumber, hasTechnicalText, orderingFailure } from '../util/ordering-failure';
import { tellGuest } from './alerts';
import { AppStateSettersBase } from './app-state-setters.base';
import { ChangeQueue } from './queued.decorator';

/** A failed request, its body, or any other thrown value. */
type Failure = Record<string, unknown> & {
  num?: unknown;
  status?: unknown;
  code?: unknown;
  error?: { statusCode?: unknown } | null;
};

type AlertAnswer = (confirmed: boolean) => unknown;

/**
 * The part of `AppStateActions` that all operations share, with errors and alerts.
 * Usually, an operation sends its request, stores the response in the state and resolves with the action. After a
 * failure, it stores the failure and rejects with the platform's response.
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
  /** The facade itself. In a queued operation, `this` is a view of the facade whose calls aren't queued again. */
  protected readonly facadeOutsideQueue: this = this;
  protected readonly queue = new ChangeQueue();
  /** Whether an operation on the basket is queued or under way. Includes an order, until its outcome is known. */
  readonly isUpdatingBasket = this.queue.isBusy;
  protected readonly isQueued: boolean = false;
  protected readonly zone = inject(NgZone);
  protected readonly session = inject(MemberSession);
  private readonly now = inject(AppStateSelectors).now;

  /** Signs out in the app and, without `keepRemote`, also on the platform. */
  abstract clearAuthentication(keepRemote?: boolean): Promise<void>;

  /** The current main slice. Read it again after each request. */
  protected get state(): AppState {
    return untracked(this.now);
  }

  getStore(): Store<RootState> {
    return this.store;
  }

  handleActionError(failure: unknown): void {
    this.dispatch(Type.SET_ERRORS, failure ? this.errorRecord(failure) : null);
    const hasEnded = (failure as Failure | null)?.num === RefusalNumber.SessionEnded;
    // A guest has no session. The sign-out would only remove the bag.
    if (hasEnded && this.state.authentication) this.inBackground('sign out', (facade) => facade.clearAuthentication());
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

  /** Shows the errors in the state, if there are any. */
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

  /** Returns the platform's number of a failed request; 0 if there is none. */
  getSpecificErrorCode(failure: unknown): number {
    const { num } = orderingFailure((failure as Failure | null)?.error);
    return num === null ? 0 : this.extractErrorCode(`olo-${num}`);
  }

  extractErrorCode(text: string): number {
    return Number(text.slice(text.lastIndexOf('-') + 1));
  }

  /** Stores the response of a request in the state. */
  protected async load<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    return this.dispatch(type, await this.storeFailureOf(request));
  }

  /** Like `load`, but stores nothing after a sign-out, so that the next guest doesn't see the member's data. */
  protected loadOwn<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    request: () => Promise<T>,
  ): Promise<Dispatched<T>> {
    return this.session.putOwn(type, () => this.storeFailureOf(request));
  }

  /** Runs a step. If it fails, stores the failure in the state before rejecting. */
  protected async storeFailureOf<T>(step: () => Promise<T>): Promise<T> {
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

  /** Runs a step. A failure is only logged, as "Could not" and `what`, for example "restore the bag". */
  protected async tryTo<T>(what: string, step: () => Promise<T> | T): Promise<T | undefined> {
    try {
      return await step();
    } catch (failure) {
      this.loggerService.error(`Could not ${what}`, failure);
      return undefined;
    }
  }

  /** Like `tryTo`, but outside the queue and without waiting. */
  protected inBackground(what: string, step: (facade: this) => unknown): void {
    void this.tryTo(what, () => step(this.facadeOutsideQueue));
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

  /** Runs the step for one item after the other. */
  async asyncForEach<T>(list: T[], step: (item: T, index: number, list: T[]) => unknown): Promise<void> {
    for (const [index, item] of list.entries()) await step(item, index, list);
  }

  /** Shows an alert. Only `title` and `button` have defaults. Those of `AlertModalConfig` don't apply. */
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

/** Returns the platform's body of a failed response, or else the failure itself. */
export function bodyOf(failure: unknown): unknown {
  const body = (failure as Failure | null | undefined)?.error;
  return body && !(body instanceof Event) && !hasTechnicalText(failure) ? body : failure;
}
