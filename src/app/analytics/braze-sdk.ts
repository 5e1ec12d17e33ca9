// Only what is called here: the whole library is three times as heavy.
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

/** The names of the classes are gone in a production build. */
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
