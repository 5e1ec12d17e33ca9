import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';
import { footerLink } from './footer-links.data';

/** The pages that a member agrees to, and the one where she asks to be forgotten. What the brand doesn't have is missing. */
export function legalLinks() {
  const { apiClientId } = Environment;
  return {
    privacyPolicy: footerLink(apiClientId, 'secondaryLinks', 'Privacy Policy'),
    californiaPrivacy: footerLink(apiClientId, 'secondaryLinks', 'California Privacy Policy'),
    terms: footerLink(apiClientId, 'secondaryLinks', 'Terms & Conditions'),
    rewardsTerms: footerLink(apiClientId, 'otherLinks', 'Perkwell Terms & Conditions'),
    cancelAccount: CompanyPages.privacyRequest,
  };
}
