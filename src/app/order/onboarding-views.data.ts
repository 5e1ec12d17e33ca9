import { Brand } from '../settings/brands.data';

interface OnboardingView {
  /** One of the brand's background patterns. */
  wrap: string;
  image?: string;
  imageAlt: string;
  /** `first` and `accent` can be translation keys. The accent is shown in the brand's red. */
  heading: [first: string, second: string, accent: string];
  texts: string[];
}

const folder = '/assets/images/onboard';

export const ONBOARDING_VIEWS: Record<string, OnboardingView> = {
  onBoardingSlide0: {
    wrap: 'leaf',
    image: `${folder}/${Brand.onboardingPicture}`,
    imageAlt: 'App_Onboarding.Slide1.image_alt',
    heading: ['Find your', 'nearest', 'bite'],
    texts: [],
  },
  onBoardingSlide1: {
    wrap: 'gingham',
    image: `${folder}/v2_bexwood_onboarding_page_2.png`,
    imageAlt: 'App_Onboarding.Slide2.image_alt',
    heading: ['Save your', '', 'favorites'],
    texts: ['App_Onboarding.Slide2.subheader'],
  },
  onBoardingSlide2: {
    wrap: 'crinkle',
    image: `${folder}/v2_bexwood_onboarding_page_3.png`,
    imageAlt: 'App_Onboarding.Slide3.image_alt',
    heading: ['Reach for', '', 'the stars'],
    texts: ['App_Onboarding.Slide3.subheader', 'App_Onboarding.Slide3.subheader-2'],
  },
  onBoardingSlide3: {
    wrap: 'seed',
    image: `${folder}/v2_bexwood_onboarding_page_4.png`,
    imageAlt: 'App_Onboarding.Slide4.image_alt',
    heading: ['App_Onboarding.line1', '', 'App_Onboarding.line2'],
    texts: ['App_Onboarding.Slide4.subheader'],
  },
};
