import { CompanyPages, sitePage } from './company-pages';
import { HOSTING } from './local';

interface BrandData {
  /** What search engines say of a menu, as the key of a text. */
  menuDescription: string;
  /** What search engines say last of a restaurant. */
  invitation: string;
  rewardsLogoLabel: string;
  onboardingPicture: string;
  /** Links to pages that the other brands lack. */
  ownPages: Record<string, string>;
  /** Its privacy policy for California, where it has one. */
  californiaPrivacy: string | null;
}

/**
 * All in which the brands differ, but for the settings: whoever adds one begins here. The name is the one of the tenant. It also
 * names the logo, `assets/images/logo-mapleys-black.svg`.
 */
export const BRANDS = {
  mapleys: {
    menuDescription: 'Location.mapleys_seo_desc',
    invitation: 'Order pick up or delivery. Try our Maple Classic, our Hot Honey Chicken and more!',
    rewardsLogoLabel: ' Mapleys perkwell Logo',
    onboardingPicture: 'v2_mapleys_onboarding_page_1.png',
    ownPages: {},
    californiaPrivacy: null,
  },
  bexwood: {
    menuDescription: 'Location.bexwood_seo_desc',
    invitation: 'Order online for pickup or delivery. Try our Garden Bowl, our Double Crunch and more!',
    rewardsLogoLabel: 'Bexwood’s perkwell logo.',
    onboardingPicture: 'v2_bexwood_onboarding_page_1.png',
    ownPages: { 'Plant-Based FAQs': sitePage('/plant-based-faqs') },
    californiaPrivacy: CompanyPages.californiaPrivacy,
  },
} satisfies Record<string, BrandData>;

export type Tenant = keyof typeof BRANDS;

/** The brand of this app. */
export const Brand: BrandData = BRANDS[HOSTING.platform.apiClientId];
