import type { Card, ClassicCard } from '@braze/web-sdk';
import { uniqueBy } from '../../core/util/unique-by';

export type ContentCardType = 'ClassicCard' | 'ImageOnly' | 'CaptionedImage';

/** A card as a page shows it. */
export interface ContentCardView {
  id: string;
  /** The place on a page where the card is shown. */
  key: string;
  display: string;
  type: ContentCardType;
  /** Where the card may be shown: "web", "app", "none", or everywhere if empty. */
  platform: string;
  /** The original card, which the messaging service needs for its reports. */
  contentCard?: Card;
  image?: string;
  /** The picture's description for screen readers. */
  imageText?: string;
  title?: string;
  description?: string;
  link?: string;
  priority: number;
}

export interface ContentCardList {
  cards: ContentCardView[];
  carousel: boolean;
}

/** Returns the cards whose `location` is `slot`. */
export function cardsFor(slot: string, cards: Card[]): Card[] {
  return cards.filter(({ extras }) => extras['location'] === slot);
}

/** Returns the cards for this platform, sorted by priority. Cards without one, or with 0, come last. */
export function contentCardViews(
  cards: Card[],
  { typeOf, isMobileApp }: { typeOf: (card: Card) => ContentCardType; isMobileApp?: boolean },
): ContentCardView[] {
  const isForThisPlatform = ({ platform }: ContentCardView) =>
    ({ web: !isMobileApp, app: isMobileApp, none: false })[platform] ?? true;
  const rank = ({ priority }: ContentCardView) => priority || -100_000_000;
  return uniqueBy(cards, ({ id }) => id)
    .map((card) => contentCardView(card, typeOf(card)))
    .filter(isForThisPlatform)
    .sort((one, other) => rank(other) - rank(one));
}

function contentCardView(card: Card, type: ContentCardType): ContentCardView {
  // Each type of card has some of these fields.
  const { imageUrl, altImageText, title, description, url } = card as Partial<ClassicCard>;
  const { location, display, platform, link, priority } = card.extras;
  return {
    id: card.id ?? '',
    key: location,
    display: display || 'stacked',
    type,
    platform: platform ?? '',
    contentCard: card,
    image: imageUrl || undefined,
    imageText: altImageText || undefined,
    title: title || undefined,
    description: description || undefined,
    link: link || url || undefined,
    priority: parseInt(priority, 10) || 0,
  };
}

/** Returns an editor's picture as a card, for a place whose cards have none. */
export function placeholderView(slot: string, image?: string): ContentCardView {
  return {
    id: '1',
    key: slot,
    display: 'stacked',
    type: 'ImageOnly',
    platform: '',
    image,
    title: '',
    description: '',
    priority: 0,
  };
}
