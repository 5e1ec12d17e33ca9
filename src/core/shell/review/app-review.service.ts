import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { ApiHelper } from '../../api/api-helper.service';
import { AppStateActions } from '../../facade/app-state-actions.service';
import { texts } from '../../i18n/texts';
import { MobileAppSettings } from '../../models/device-settings.model';
import { StoreReview } from '../../native/store-review.adapter';
import { CoreEnvironment } from '../../settings/core-environment';
import { AppStateSelectors } from '../../state/app-state-selectors.service';
import { dayjs, nowAt } from '../../util/date';
import { Logger } from '../../util/logger.service';
import { GlobalModalService } from '../global-modal.service';
import { ModalResult } from '../modal-queue-item.model';
import { NativeShellService } from '../native-shell.service';
import { ScreenLoader } from '../screen-loader';
import { stayCheck } from '../stay-check';
import { ReviewAnswer } from './app-review';

const MONTHS_BETWEEN = 3;

/**
 * Asks in the phone app how the order went. Happy guests can write a review in the app store, others send feedback to
 * the company.
 */
@Injectable({ providedIn: 'root' })
export class AppReview {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly api = inject(ApiHelper);
  private readonly store = inject(StoreReview);
  private readonly nativeShell = inject(NativeShellService);
  private readonly text = texts('App_Review.initial');
  private readonly dialogs = inject(GlobalModalService);
  private readonly router = inject(Router);
  private readonly logger = new Logger('AppReview');
  /** The last order for which the guest was asked. They may open its page again. */
  private askedFor?: string;

  /** Asks the guest if it is time to do so. Call this at each visit of the page after an order. */
  async initReviewProcess(
    modal: ScreenLoader = () => import('./app-review.component').then((file) => file.AppReviewComponent),
  ): Promise<void> {
    const order = this.selectors.now().lastSessionOrder?.orderResponse?.id;
    if (!this.isTimeToAsk() || !order || order === this.askedFor) return;
    this.askedFor = order;
    await this.createReviewModal(modal);
  }

  /** Opens the dialog when no other one is open, unless the guest has left the page by then. */
  async createReviewModal(modal: ScreenLoader): Promise<void> {
    const isDue = stayCheck(this.router);
    const modalOptions = {
      component: await modal(),
      componentProps: { currentMode: 'init' },
      cssClass: 'dialog app-review',
      htmlAttributes: { 'aria-label': this.text('heading') },
    };
    const result = new Promise<ModalResult>(
      (callbackOnClose) => void this.dialogs.addModal({ modalOptions, waitsForDialogs: true, isDue, callbackOnClose }),
    );
    const answer = (await result).data as ReviewAnswer | undefined;
    if (answer?.outcome === 'do_not_ask_again') this.setDoNotAskAgain();
    if (answer?.outcome === 'good') await this.initAppReviewProcess();
    if (answer?.outcome === 'bad') await this.processNegativeFeedback(answer);
  }

  /** Shows the phone's own prompt, or the app's page in the app store if there is none. */
  async initAppReviewProcess(): Promise<void> {
    try {
      await this.store.request();
    } catch {
      return this.nativeShell.openStore();
    }
    this.recordReview();
  }

  /** Stores the time of this request, so that the guest isn't asked again for some months. */
  recordReview(): void {
    this.change({ lastAppReview: new Date().toISOString() });
  }

  setDoNotAskAgain(): void {
    this.change({ saidDoNotAskAboutReview: true });
  }

  /** Returns whether the platform has received the answer. The guest isn't told of a failure. */
  async processNegativeFeedback(answer: ReviewAnswer): Promise<boolean> {
    try {
      await this.sendEmail(answer);
      return true;
    } catch (failure) {
      this.logger.error('The feedback could not be sent', failure);
      return false;
    }
  }

  sendEmail(body: ReviewAnswer): Promise<unknown> {
    const { apiBaseUrl, apiClientId } = CoreEnvironment;
    const url = `${apiBaseUrl}/reviews/notify?clientid=${apiClientId}`;
    return firstValueFrom(this.api.gorvelRequest({ method: 'post', url, body }));
  }

  private isTimeToAsk(): boolean {
    const settings = this.selectors.now().mobileAppSettings;
    if (!CoreEnvironment.isMobileApp || !settings || settings.saidDoNotAskAboutReview) return false;
    const last = dayjs(settings.lastAppReview ?? 0);
    return !(nowAt().diff(last, 'month', true) < MONTHS_BETWEEN);
  }

  private change(settings: Partial<MobileAppSettings>): void {
    const known = this.selectors.now().mobileAppSettings;
    this.actions.setMobileAppSettings(new MobileAppSettings({ ...known, ...settings }));
  }
}
