/** Loads the restaurant finder, which has many URLs. */
export const finderPage = () =>
  import('./custom-location-finder.component').then((file) => file.CustomLocationFinderComponent);
