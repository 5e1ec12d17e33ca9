import { BaseModel, ModelData } from './base.model';

export class CmsContent extends BaseModel {
  static readonly HOMEPAGE_CARD_ONE = 'homepage-card-one';
  static readonly HOMEPAGE_CARD_TWO = 'homepage-card-two';
  static readonly HOMEPAGE_CARD_THREE = 'homepage-card-three';
  static readonly HOMEPAGE_CARD_FOUR = 'homepage-card-four';
  static readonly HOMEPAGE_HERO = 'homepage-hero';
  static readonly PRIVACY_CMS = 'privacy-policy';
  static readonly FAQ_CMS = 'faq';
  static readonly MODAL = 'universal-modal';
  static readonly PRESS_CMS = 'press';

  id: number | string | null = null;
  contentType: string | null = null;
  ref: string | null = null;
  title1: string | null = null;
  subtitle1: string | null = null;
  image1Uri: string | null = null;
  image2Uri: string | null = null;
  image1Alt: string | null = null;
  image2Alt: string | null = null;
  attribute1: string | null = null;
  /** HTML. */
  body: string | null = null;
  ctaLabel: string | null = null;
  ctaUri: string | null = null;
  cta1Uri: string | null = null;
  cta2Uri: string | null = null;
  cta1Label: string | null = null;
  cta2Label: string | null = null;
  cta1Alt: string | null = null;
  cta2Alt: string | null = null;
  isActive = false;
  /** The period in which the entry is shown. */
  startsAt: string | null = null;
  endsAt: string | null = null;
  /** The daily hours in which the entry is shown, such as "9:30 AM". */
  startTime: string | null = null;
  endTime: string | null = null;
  /** English weekday names, such as "Monday, Tuesday". */
  daysOfWeek: string | null = null;
  externalContentUri: string | null = null;
  createdAt: string | null = null;
  updatedAt: string | null = null;

  constructor(data?: ModelData<CmsContent> | null) {
    super();
    this.initialize(data);
  }
}

/** A state or province with restaurants, and a summary of its cities. */
export class StateSummary extends BaseModel {
  /** The two-letter code; `displayName` is its name. */
  name!: string;
  displayName?: string;
  /** Number of restaurants. */
  count!: number;
  cities?: { name: string; count: number; datauri: string }[];

  constructor(data?: ModelData<StateSummary> | null) {
    super();
    this.initialize(data);
  }
}
