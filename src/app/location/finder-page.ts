import { onDemand } from '../../core/util/on-demand';

/**
 * The restaurant finder, the page of many addresses. Each route loads it by itself, so that the first page of the site does not
 * bring the bag and the checkout along.
 */
export const finderPage = () =>
  onDemand(() => import('./custom-location-finder.component')).then((file) => file.CustomLocationFinderComponent);
