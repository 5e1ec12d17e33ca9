type Kind = 'short_news' | 'captioned_image' | 'banner_image';

export interface ContentCardRow {
  /** Where the app shows the card. */
  location: string;
  kind: Kind;
  image: string;
  imageText?: string;
  title?: string;
  description?: string;
  /** A path in the app, or an external URL. */
  link?: string;
  display?: 'carousel';
  priority?: number;
  /** E-mail address of the only member who gets the card. */
  member?: string;
}

/** Sample cards of marketing: every kind, a carousel, and one for the member Ann only. */
export const CONTENT_CARDS: ContentCardRow[] = [
  {
    location: 'Home_Page_mainpromo',
    kind: 'short_news',
    display: 'carousel',
    image: 'smoky-bacon.webp',
    title: 'Smoked slow, glazed with maple',
    description: 'Smoky Bacon is back',
    link: 'locations',
    priority: 3,
  },
  {
    location: 'Home_Page_mainpromo',
    kind: 'short_news',
    display: 'carousel',
    image: 'pancakes.webp',
    title: 'Breakfast until 10:30',
    description: 'Pancakes with real maple syrup',
    priority: 2,
  },
  {
    location: 'Home_Page_mainpromo',
    kind: 'short_news',
    display: 'carousel',
    image: 'gift.webp',
    title: 'Ann, this one is for you',
    description: 'See what your Zivar get you',
    link: '/rewards',
    member: 'ann@example.com',
  },
  {
    location: 'Home_Page_bottompromo',
    kind: 'captioned_image',
    image: 'pancakes.webp',
    title: 'Breakfast until 10:30',
    description: 'Pancakes with real maple syrup.',
    priority: 1,
  },
  {
    location: 'Home_Page_bottompromo',
    kind: 'banner_image',
    image: 'unwrapped.webp',
    imageText: 'Unwrap something warm: order now',
    link: 'home',
  },
  {
    location: 'Location_Finder_promo_main',
    kind: 'short_news',
    image: 'smoky-bacon.webp',
    title: 'Smoky Bacon is back',
    description: 'Smoked slow, glazed with maple',
  },
  {
    location: 'Location_Finder_promo_map',
    kind: 'banner_image',
    image: 'unwrapped.webp',
    imageText: "What is new at Mapley's",
    link: 'https://example.com/news',
  },
];
