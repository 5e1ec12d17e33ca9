/**
 * The company's other web sites; a path can follow each address. They belong to a deployment: on a developer's machine the
 * local platform answers for all of them.
 */
const site = (name: string) => `http://localhost:3000/demo/outside?site=${name}`;

export const OutsideSites = {
  brand: (tenant = '') => site(tenant),
  franchising: (tenant: string) => site(`${tenant}-franchising`),
  giftCards: (tenant: string) => site(`${tenant}-gift-cards`),
  social: (network: string, tenant: string) => site(`${network}/${tenant}`),
  /** Sites of the parent company. */
  privacyRequests: site('privacy-requests'),
  feedback: site('feedback'),
  /** In a deployment a mailbox, "mailto:…". */
  guestRelations: site('guest-relations'),
};
