/** The slides of a review dialog, in order. A brand can replace the feedback form. */
export const REVIEW_SLIDES = ['init', 'negative', 'feedback', 'thank_you'] as const;

/** The current slide. */
export type AppReviewMode = (typeof REVIEW_SLIDES)[number];

/** The guest's answer, with which a review dialog closes. */
export type AppReviewOutcome = 'good' | 'bad' | 'do_not_ask_again';

/** The result of a review dialog. Only "bad" is sent to the platform. */
export interface ReviewAnswer {
  outcome: AppReviewOutcome;
}

/** A complaint, with the platform's field names. */
export interface ReviewFeedback extends ReviewAnswer {
  issue_category: string;
  description: string;
  /** `null` for a guest, like the e-mail address. */
  customer_name: string | null;
  customer_email: string | null;
  date: string;
  platform: string;
  app_version: string;
  orderId: string;
}
