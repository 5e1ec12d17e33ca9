import { BRANDS } from '../settings/brands.data';
import { OutsideSites } from '../settings/outside-sites';

export interface FooterLink {
  /** The text shown, by which other screens find the link. */
  linkLabel: string;
  /** An address outside, or a route of the app. */
  url: string;
  isExternal: boolean;
  /** Of the main links: whether narrow screens show it too. */
  mobileView?: boolean;
  class?: string;
}

export interface FooterLinkSet {
  tenant: string;
  primaryLinks: FooterLink[];
  socialLinks: Record<'facebook' | 'instagram' | 'twitter' | 'youtube', string>;
  secondaryLinks: FooterLink[];
  /** Not in the footer; other screens look them up. */
  otherLinks: FooterLink[];
}

/** The links of each brand that the code serves. */
export const FooterLinksData: readonly FooterLinkSet[] = Object.keys(BRANDS).map(linkSet);

/** The address of a link, or nothing when the brand has none under this label. */
export function footerLink(
  tenant: string | undefined,
  list: 'primaryLinks' | 'secondaryLinks' | 'otherLinks',
  label: string,
): string | undefined {
  const set = FooterLinksData.find((entry) => entry.tenant === tenant);
  return set?.[list].find(({ linkLabel }) => linkLabel === label)?.url;
}

function outside(linkLabel: string, url: string): FooterLink {
  return { linkLabel, url, isExternal: true };
}

function linkSet(tenant: string): FooterLinkSet {
  const page = (label: string, path: string) => outside(label, OutsideSites.brand(tenant) + path);
  const { ownPages, ownPrivacyPages } = BRANDS[tenant];
  const primary = [
    page('About', '/about-us'),
    page('Locations', '/locations'),
    page('Careers', '/careers'),
    page('Contact', '/contact-us'),
    outside('Franchising', OutsideSites.franchising(tenant)),
    outside('Gift Cards', OutsideSites.giftCards(tenant)),
    page('Nutritional Info', '/nutrition.pdf'),
    // The cookie tool of the web site opens its settings from every element of this class.
    { linkLabel: 'Cookie Settings', url: '', isExternal: false, class: 'ot-sdk-show-settings' },
    ...ownPages.map(({ label, path }) => page(label, path)),
  ];
  return {
    tenant,
    primaryLinks: primary.map((link) => ({ ...link, mobileView: true })),
    socialLinks: {
      facebook: OutsideSites.social('facebook', tenant),
      instagram: OutsideSites.social('instagram', tenant),
      twitter: OutsideSites.social('twitter', tenant),
      youtube: OutsideSites.social('youtube', tenant),
    },
    secondaryLinks: [
      page('Privacy Policy', '/privacy-policy'),
      ...ownPrivacyPages.map(({ label, path }) => page(label, path)),
      page('Terms & Conditions', '/terms-and-conditions'),
      outside('Do Not Sell My Info', `${OutsideSites.privacyRequests}/consumer/index`),
      page('A.D.A. Compliance Statement', '/accessibility'),
      page('Site Map', '/sitemap'),
      page('Animal Welfare', '/animal-welfare'),
      page('FAQs', '/perkwell'),
    ],
    otherLinks: [page('Perkwell Terms & Conditions', '/perkwell-terms')],
  };
}
