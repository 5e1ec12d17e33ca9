/*
 * Holds the logic that review dialogs share, so that a subclass only adds a template. The current
 * mode alone decides the position: handlers set it, one effect moves the carousel to its index in
 * `REVIEW_SLIDES`, and another measures the slide at that index. An answer other than "bad" closes
 * the dialog and goes back to the code that opened it. A complaint instead leads through the other
 * slides and is posted from here, while the dialog is still open.
 */
import {
  Directive,
  ElementRef,
  afterRenderEffect,
  computed,
  effect,
  inject,
  input,
  model,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { texts } from '../../i18n/texts';
import { DeviceInfo } from '../../native/device-info.adapter';
import { AppStateSelectors } from '../../state/app-state-selectors.service';
import { UtilService } from '../../util/util.service';
import { FormService } from '../form.service';
import { modalCloser } from '../modal-closer';
import { Saving } from '../saving';
import { SlideOptions, SlidesComponent } from '../slides.component';
import { AppReviewMode, AppReviewOutcome, REVIEW_SLIDES, ReviewFeedback } from './app-review';
import { AppReview } from './app-review.service';

const ISSUES = ['App Usability Issue', 'Food Quality', 'Bad Experience with Team Member'];

/** Behaviour of review dialogs: the feedback form, and slides that only buttons can move. */
@Directive()
export abstract class AppReviewModalBase {
  readonly currentMode = model<AppReviewMode>('init');
  readonly issueCategories = input<string[]>();

  readonly slideOptions: SlideOptions = { allowTouchMove: false, autoHeight: true };
  /** The height of the current slide in pixels, because only numbers can be animated. */
  readonly height = signal<number | null>(null);

  readonly feedBackForm = new FormGroup({
    issueCategory: new FormControl('', { nonNullable: true, validators: Validators.required }),
    details: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });
  /** Whether the platform has received the feedback. */
  readonly isSubmitted = signal(false);

  protected readonly reviews = inject(AppReview);
  /** Ignores a second tap. */
  protected readonly step = new Saving();
  private readonly state = inject(AppStateSelectors).now;
  private readonly forms = inject(FormService);
  private readonly device = inject(DeviceInfo);
  private readonly util = inject(UtilService);
  private readonly text = texts('App_Review.initial');
  private readonly close = modalCloser();
  private readonly slides = viewChild(SlidesComponent);
  private readonly index = computed(() => REVIEW_SLIDES.indexOf(this.currentMode()));
  private readonly slidesElement = viewChild(SlidesComponent, { read: ElementRef });

  /**
   * Read once, when the dialog is created. It is undefined for a guest, and the heading then comes
   * from the translations.
   */
  readonly userFirstName = this.state().authentication?.firstname;

  constructor() {
    // The move is untracked, so that signals read inside `slideTo` can't rerun this effect. Until
    // the view exists, `slides()` is undefined and nothing moves; the effect runs again when the
    // query finds the carousel.
    effect(() => {
      const [slides, index] = [this.slides(), this.index()];
      untracked(() => slides?.slideTo(index));
    });
    afterRenderEffect((onCleanup) => {
      // The template must render its slides in the order of `REVIEW_SLIDES`: "feedback" has index
      // 2 and so measures the third child. The cleanup disconnects the previous observer, so that
      // a slide the guest has left can't set the height any more.
      const slide = this.slidesElement()?.nativeElement.children[this.index()];
      const watch = new ResizeObserver(() => this.height.set(slide.offsetHeight));
      if (slide) watch.observe(slide);
      onCleanup(() => watch.disconnect());
    });
  }

  /** The slides have their positions only now. */
  ionViewDidEnter(): void {
    this.slides()?.update();
  }

  getAppReviewHeader(): string {
    return this.userFirstName ? `Hi ${this.userFirstName}!` : this.text('heading');
  }

  getIssueTypes(): string[] {
    // Only a missing input falls back to the default list. An empty list stays empty.
    return this.issueCategories() ?? ISSUES;
  }

  /** Asks an unhappy guest for details. Any other answer closes the dialog. */
  handleInitialResponse(outcome: AppReviewOutcome): void {
    if (outcome === 'bad') this.currentMode.set('negative');
    else void this.dismissModal({ outcome });
  }

  handleNegativeResponse(): void {
    this.currentMode.set('feedback');
  }

  /** Sends the form at once, so that the feedback isn't lost when the dialog is closed. */
  async handleNegativeFeedback(): Promise<void> {
    // An incomplete form stops here, so the slide stays and nothing is posted.
    if (this.feedBackForm.invalid) return this.forms.dirtyForm(this.feedBackForm);
    await this.step.run(async () => {
      const feedback = await this.writeFeedback();
      // Thanks the guest before the request ends, so that a slow network doesn't hold them up.
      // `isSubmitted` follows later, and stays false after a failure, because
      // `processNegativeFeedback` returns false instead of throwing.
      this.currentMode.set('thank_you');
      this.isSubmitted.set(await this.reviews.processNegativeFeedback(feedback));
    });
  }

  /**
   * Close without an answer once the form was sent: with "bad", `createReviewModal` would post a
   * second message.
   */
  dismissModal(answer?: { outcome: AppReviewOutcome }): Promise<void> {
    return this.close(answer);
  }

  private async writeFeedback(): Promise<ReviewFeedback> {
    const { issueCategory, details } = this.feedBackForm.getRawValue();
    const { authentication: member, lastSessionOrder } = this.state();
    return {
      outcome: 'bad',
      issue_category: issueCategory,
      description: details,
      customer_name: member ? `${this.userFirstName} ${member.lastname}` : null,
      customer_email: member?.emailaddress ?? null,
      date: new Date().toISOString(),
      platform: this.util.getPlatform(),
      app_version: (await this.device.installedApp())?.version ?? '',
      orderId: String(lastSessionOrder?.orderResponse?.oloid ?? ''),
    };
  }
}
