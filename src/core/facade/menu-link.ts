import { AppState } from '../state/app-state';
import { AppStateActions } from './app-state-actions.service';

/**
 * Returns the category and the product that the menu should open, if any, as parts of its URL. Also removes them from
 * the state, so that they open only once.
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
