/** The background pattern for food, by a word in the name of its category or reward. */
const PATTERNS: [word: RegExp, wrap: string][] = [
  [/breakfast/i, 'stripe'],
  [/burger|combo/i, 'leaf'],
  [/chicken|sandwich|plate|nugget/i, 'gingham'],
  [/side|salad|fries/i, 'seed'],
  [/shake|drink/i, 'crinkle'],
];

/** Returns the class with the background pattern of a category or reward. */
export function patternClass(categorySlug: string | null | undefined): string {
  return `tile--${PATTERNS.find(([word]) => word.test(categorySlug ?? ''))?.[1] ?? 'grill'}`;
}
