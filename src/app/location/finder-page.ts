/**
 * Loads the restaurant finder, which has many URLs. Each route loads it separately, so that the site's first page
 * doesn't include the code of bag and checkout.
 */
export const finderPage = () =>
  import('./custom-location-finder.component').then((file) => file.CustomLocationFinderComponent);
