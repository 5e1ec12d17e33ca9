/** The slides of a review dialog, in their order. A brand may show something else in the place of the feedback form. */
export const REVIEW_SLIDES = ['init', 'negative', 'feedback', 'thank_you'] as const;

/** The slide on show. */
export type AppReviewMode = (typeof REVIEW_SLIDES)[number];

/** The member's answer, with which a review dialog closes. */
export type AppReviewOutcome = 'good' | 'bad' | 'do_not_ask_again';

/** What the platform is told of an answer. */
export interface ReviewAnswer {
  outcome: AppReviewOutcome;
}

/** What went wrong, in the words of the platform. */
export interface ReviewFeedback extends ReviewAnswer {
  issue_category: string;
  description: string;
  /** Null for a guest, as is the address. */
  customer_name: string | null;
  customer_email: string | null;
  date: string;
  platform: string;
  app_version: string;
  orderId: string;
}
