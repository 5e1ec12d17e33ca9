import { AppState } from '../state/app-state';
import { AppStateActions } from './app-state-actions.service';

/**
 * Returns the category and the product that an external link has requested, as parts of a menu URL. Also removes the
 * request from the state, so that it is followed only once.
 */
export function takeMenuLink(
  { productRedirect, categoryRedirect }: AppState,
  actions: Pick<AppStateActions, 'clearProductRedirect' | 'clearCategoryRedirect'>,
): string[] | null {
  const asked = productRedirect ?? categoryRedirect;
  if (!asked) return null;
  actions.clearProductRedirect();
  actions.clearCategoryRedirect();
  return [asked.category_slug, productRedirect?.product_slug].filter((slug) => !!slug) as string[];
}
