import { Environment } from '../settings/environment';

/** The title and the meta tags of a route's page. */
export interface PageData {
  title?: string;
  metatags: { description?: string; keywords?: string; robots?: string };
}

const { vendorName } = Environment;

/** An empty `robots` lets search engines list the page. */
export function pageData(title?: string, robots = ''): PageData {
  return { ...(title && { title: `${title} | ${vendorName}` }), metatags: { robots } };
}

/** The page where an order begins, which search engines should find. */
export const ORDER_ONLINE: PageData = {
  title: `Order Online | ${vendorName}`,
  metatags: {
    description:
      `Start an order from your local ${vendorName} and unwrap something warm: ` +
      'a Maple Classic, a Smoky Bacon or our Hot Honey Chicken!',
    keywords: `Order | Online | ${vendorName}`,
  },
};
