import { HOSTING } from './local';

const { site, privacyRequests, feedback, ...others } = HOSTING.company;

/** A page of the company's own web site. */
export const sitePage = (path: string) => site + path;

/** The company's pages to which the app links. `HOSTING` has their sites. */
export const CompanyPages = {
  ...others,
  about: sitePage('/about-us'),
  locations: sitePage('/locations'),
  careers: sitePage('/careers'),
  contact: sitePage('/contact-us'),
  nutrition: sitePage('/nutrition.pdf'),
  privacy: sitePage('/privacy-policy'),
  californiaPrivacy: sitePage('/california-privacy-policy'),
  terms: sitePage('/terms-and-conditions'),
  rewards: sitePage('/perkwell'),
  rewardsTerms: sitePage('/perkwell-terms'),
  accessibility: sitePage('/accessibility'),
  animalWelfare: sitePage('/animal-welfare'),
  siteMap: sitePage('/sitemap'),
  doNotSell: `${privacyRequests}/consumer/index`,
  privacyRequest: `${privacyRequests}/consumer/make_request`,
  feedbackOnApp: `${feedback}/USA/?source=app`,
  feedbackOnVisit: `${feedback}/USA?AspxAutoDetectCookieSupport=1`,
};
