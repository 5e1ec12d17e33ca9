import type { Card, ClassicCard } from '@braze/web-sdk';
import { uniqueBy } from '../../core/util/unique-by';

export type ContentCardType = 'ClassicCard' | 'ImageOnly' | 'CaptionedImage';

/** One card as a screen shows it. */
export interface ContentCardView {
  id: string;
  /** The place on a screen for which it is made. */
  key: string;
  display: string;
  type: ContentCardType;
  /** Where it may show: "web", "app", "none"; everywhere without a word. */
  platform: string;
  /** What the messaging service wants to see again when the card is tapped. */
  contentCard?: Card;
  image?: string;
  /** What the picture says, for whoever can't see it. */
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

/** A card says in its extras for which place it is made. */
export function cardsFor(slot: string, cards: Card[]): Card[] {
  return cards.filter(({ extras }) => extras?.['location'] === slot);
}

/** Those with a priority come first, the highest before all, then the others in their own order. */
export function contentCardViews(
  cards: Card[],
  { typeOf, isMobileApp }: { typeOf: (card: Card) => ContentCardType; isMobileApp?: boolean },
): ContentCardView[] {
  const isHere = ({ platform }: ContentCardView) =>
    ({ web: !isMobileApp, app: isMobileApp, none: false })[platform] ?? true;
  const rank = ({ priority }: ContentCardView) => priority || -100_000_000;
  return uniqueBy(cards, ({ id }) => id)
    .map((card) => contentCardView(card, typeOf(card)))
    .filter(isHere)
    .sort((one, other) => rank(other) - rank(one));
}

function contentCardView(card: Card, type: ContentCardType): ContentCardView {
  // Each kind of card has some of these.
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

/** What an editor has put in a place for the time without cards: only a picture. */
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
