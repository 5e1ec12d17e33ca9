// Only the functions in use, because the whole library is much larger.
import {
  CaptionedImage,
  ClassicCard,
  changeUser,
  destroy,
  getCachedContentCards,
  getFeatureFlag,
  getUser,
  initialize,
  logContentCardClick,
  logContentCardImpressions,
  logFeatureFlagImpression,
  openSession,
  refreshFeatureFlags,
  requestContentCardsRefresh,
  subscribeToContentCardsUpdates,
  wipeData,
  type Card,
} from '@braze/web-sdk';
import type { ContentCardType } from './content-card.model';

/** Compares classes, because a production build changes their names. */
function typeOf(card: Card): ContentCardType {
  if (card instanceof ClassicCard) return 'ClassicCard';
  return card instanceof CaptionedImage ? 'CaptionedImage' : 'ImageOnly';
}

export const brazeSdk = {
  changeUser,
  destroy,
  getCachedContentCards,
  getFeatureFlag,
  getUser,
  initialize,
  logContentCardClick,
  logContentCardImpressions,
  logFeatureFlagImpression,
  openSession,
  refreshFeatureFlags,
  requestContentCardsRefresh,
  subscribeToContentCardsUpdates,
  typeOf,
  wipeData,
};
