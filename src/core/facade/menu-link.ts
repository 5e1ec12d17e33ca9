import { AppState } from '../state/app-state';
import { AppStateActions } from './app-state-actions.service';

/**
 * The category, and maybe the product, that a link elsewhere has asked for, as parts of an address below the menu's. Whoever
 * takes the link follows it: it is forgotten, so that nobody is led there once more.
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
