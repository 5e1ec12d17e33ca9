import { Environment } from './environment';

/** A page of the brand's own web site. */
interface SitePage {
  label: string;
  path: string;
}

interface BrandData {
  /** What search engines say of a menu, as the key of a text. */
  menuDescription: string;
  /** What search engines say last of a restaurant. */
  invitation: string;
  rewardsLogoLabel: string;
  onboardingPicture: string;
  /** Pages that the other brands lack. */
  ownPages: SitePage[];
  ownPrivacyPages: SitePage[];
}

/** All in which the brands differ, but for the settings: whoever adds one begins here. The name is the one of the tenant. */
export const BRANDS: Record<string, BrandData> = {
  mapleys: {
    menuDescription: 'Location.mapleys_seo_desc',
    invitation: 'Order pick up or delivery. Try our Maple Classic, our Hot Honey Chicken and more!',
    rewardsLogoLabel: ' Mapleys perkwell Logo',
    onboardingPicture: 'v2_mapleys_onboarding_page_1.png',
    ownPages: [],
    ownPrivacyPages: [],
  },
  bexwood: {
    menuDescription: 'Location.bexwood_seo_desc',
    invitation: 'Order online for pickup or delivery. Try our Garden Bowl, our Double Crunch and more!',
    rewardsLogoLabel: 'Bexwood’s perkwell logo.',
    onboardingPicture: 'v2_bexwood_onboarding_page_1.png',
    ownPages: [{ label: 'Plant-Based FAQs', path: '/plant-based-faqs' }],
    ownPrivacyPages: [{ label: 'California Privacy Policy', path: '/california-privacy-policy' }],
  },
};

/** The brand of this app. */
export const Brand = BRANDS[Environment.apiClientId ?? ''];
