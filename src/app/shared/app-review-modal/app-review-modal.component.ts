import { Component, inject, signal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { AppReviewOutcome } from '../../../core/shell/review/app-review';
import { AppReviewModalBase } from '../../../core/shell/review/app-review-modal.base';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { CompanyPages } from '../../settings/company-pages';
import { CloseButtonComponent } from '../close-button.component';
import { CustomNativeShellService } from '../custom-native-shell.service';

/**
 * The brand's review dialog. Happy guests get the phone's prompt or the app store, others the company's feedback site.
 * The slide "feedback" asks for a review in the app store.
 */
@Component({
  selector: 'app-app-review-modal',
  templateUrl: './app-review-modal.component.html',
  styleUrl: './app-review-modal.component.css',
  imports: [CloseButtonComponent, SlidesComponent, TranslatePipe],
})
export class AppReviewModalComponent extends AppReviewModalBase {
  readonly slug = signal<AppReviewOutcome | undefined>(undefined);

  private readonly isAndroid = inject(Platform).is('android');
  private readonly nativeShell = inject(CustomNativeShellService);

  override handleInitialResponse(outcome: AppReviewOutcome): void {
    if (outcome === 'do_not_ask_again') void this.dismissModal({ outcome });
    else this.slug.set(outcome);
  }

  /** A guest who has selected nothing counts as happy. */
  async nextButton(): Promise<void> {
    if (this.slug() === 'bad') this.currentMode.set('negative');
    else if (this.isAndroid) this.currentMode.set('feedback');
    else await this.initAppReviewProcess();
  }

  async handleGoodResponse(): Promise<void> {
    if (!this.isAndroid) return this.initAppReviewProcess();
    this.nativeShell.openStore();
    this.reviews.recordReview();
  }

  async handleNegative(): Promise<void> {
    await this.dismissModal({ outcome: 'bad' });
    this.nativeShell.launchBrowser(CompanyPages.feedbackOnVisit);
  }

  /** The last slide only says thanks, because phones don't report whether a review was written. */
  async initAppReviewProcess(): Promise<void> {
    const isDone = await this.step.run(() => this.reviews.initAppReviewProcess());
    if (isDone) this.currentMode.set('thank_you');
  }
}
