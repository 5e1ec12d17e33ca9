import { Environment } from '../settings/environment';

/** What a route's page tells browsers and search engines when it is entered. */
export interface PageData {
  title?: string;
  metatags: { description?: string; keywords?: string; robots?: string };
}

const { vendorName } = Environment;

/** An empty `robots` leaves the page to search engines, but names it as one that asks nothing of them. */
export function pageData(title?: string, robots = ''): PageData {
  return { ...(title && { title: `${title} | ${vendorName}` }), metatags: { robots } };
}

/** The page where an order begins, which is the one to be found from outside. */
export const ORDER_ONLINE: PageData = {
  title: `Order Online | ${vendorName}`,
  metatags: {
    description:
      `Start an order from your local ${vendorName} and unwrap something warm: ` +
      'a Maple Classic, a Smoky Bacon or our Hot Honey Chicken!',
    keywords: `Order | Online | ${vendorName}`,
  },
};
