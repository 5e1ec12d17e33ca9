import type { Disclaimer } from '../ground/records';

/** Products that a dialog over the bag suggests, by chain-wide id. The last one is always unavailable. */
export const BAG_SUGGESTIONS: [number, 'breakfast' | 'lunch/dinner' | 'all day'][] = [
  [1005, 'breakfast'],
  [1006, 'breakfast'],
  [1501, 'lunch/dinner'],
  [1502, 'lunch/dinner'],
  [1802, 'all day'],
  [1701, 'all day'],
  [1803, 'all day'],
];

/** Suggestions for any product, by chain-wide id. */
export const PRODUCT_SUGGESTIONS = [1501, 1701, 1802];

export const DISCLAIMERS: Disclaimer[] = [
  {
    code: 'VEG',
    name: 'Vegetarian',
    disclaimer: 'VEG Made without meat or fish, on the same grill as everything else.',
    images: [
      {
        groupname: 'desktop-disclaimer',
        description: 'Green salad',
        isdefault: true,
        filename: 'salad.webp',
        url: null,
      },
    ],
  },
  {
    code: null,
    name: 'Calories',
    disclaimer: '2,000 calories a day is used for general nutrition advice, but calorie needs vary.',
    images: [],
  },
  {
    code: null,
    name: 'Allergens',
    disclaimer: 'Find nutrition and allergen information here.',
    images: [],
  },
];
