import { CompanyPages, sitePage } from './company-pages';
import { HOSTING } from './local';

interface BrandData {
  /** The key of the text that describes a menu to search engines. */
  menuDescription: string;
  /** The end of a restaurant's description for search engines. */
  invitation: string;
  rewardsLogoLabel: string;
  onboardingPicture: string;
  /** Links to pages that the other brands don't have. */
  ownPages: Record<string, string>;
  /** The URL of the privacy policy for California, if the brand links to it. */
  californiaPrivacy: string | null;
}

/**
 * The differences between the brands, except for the settings. To add a brand, begin here. The key is the tenant's
 * name, and part of its logo's name, `assets/images/logo-mapleys-black.svg`.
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

export const Brand: BrandData = BRANDS[HOSTING.platform.apiClientId];
