import { Brand } from '../settings/brands.data';
import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';

export interface FooterLink {
  linkLabel: string;
  /** An external URL, or a route of the app. Empty for a button. */
  url: string;
  isExternal: boolean;
  /** Whether narrow screens show the link. Only for `primaryLinks`. */
  mobileView?: boolean;
  class?: string;
}

export interface FooterLinkSet {
  tenant: string;
  primaryLinks: FooterLink[];
  socialLinks: Record<'facebook' | 'instagram' | 'twitter' | 'youtube', string | null>;
  secondaryLinks: FooterLink[];

  // For other brands.

  /** Links that aren't in the footer. */
  otherLinks: FooterLink[];
}

/** The links of the brand that this app serves. */
export const FooterLinksData: readonly FooterLinkSet[] = [linkSet()];

/** Returns a link for each page that has a URL. */
function externalLinks(pages: Record<string, string | null>): FooterLink[] {
  return Object.entries(pages).flatMap(([linkLabel, url]) => (url ? { linkLabel, url, isExternal: true } : []));
}

function linkSet(): FooterLinkSet {
  const { facebook, instagram, twitter, youtube } = CompanyPages;
  const primary = [
    ...externalLinks({
      About: CompanyPages.about,
      Locations: CompanyPages.locations,
      Careers: CompanyPages.careers,
      Contact: CompanyPages.contact,
      Franchising: CompanyPages.franchising,
      'Gift Cards': CompanyPages.giftCards,
      'Nutritional Info': CompanyPages.nutrition,
    }),
    // The cookie tool of the web site opens its settings from every element of this class.
    { linkLabel: 'Cookie Settings', url: '', isExternal: false, class: 'ot-sdk-show-settings' },
    ...externalLinks(Brand.ownPages),
  ];
  return {
    tenant: Environment.apiClientId ?? '',
    primaryLinks: primary.map((link) => ({ ...link, mobileView: true })),
    socialLinks: { facebook, instagram, twitter, youtube },
    secondaryLinks: externalLinks({
      'Privacy Policy': CompanyPages.privacy,
      'California Privacy Policy': Brand.californiaPrivacy,
      'Terms & Conditions': CompanyPages.terms,
      'Do Not Sell My Info': CompanyPages.doNotSell,
      'A.D.A. Compliance Statement': CompanyPages.accessibility,
      'Site Map': CompanyPages.siteMap,
      'Animal Welfare': CompanyPages.animalWelfare,
      FAQs: CompanyPages.rewards,
    }),
    otherLinks: externalLinks({ 'Perkwell Terms & Conditions': CompanyPages.rewardsTerms }),
  };
}
