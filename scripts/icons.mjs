// node scripts/icons.mjs: creates the icon sprite from the tables below. Run it after each change.
import { readFileSync, writeFileSync } from 'node:fs';
import * as marks from 'simple-icons';

/**
 * Paths are relative to the working directory, not to this script, so it has to be started from
 * the project's root. The folder holds both sources, logo.svg and favicon.svg, and the finished
 * sprite.
 */
const images = 'src/assets/images';
const read = (file) => readFileSync(file, 'utf8');
/**
 * Each drawing is a list of pairs of a tag and its attributes, which shapes() turns into markup.
 */
const drawings = JSON.parse(read('node_modules/lucide-static/icon-nodes.json'));

/** Line icons: the name of the drawing in lucide, then the names that the app uses. */
const LINES = {
  'arrow-down': 'arrow-down-24',
  'arrow-left': 'arrow-back-24 arrow-left-32',
  'arrow-right': 'arrow-forward-24 arrow-right-24',
  bell: 'notifications-60',
  calendar: 'calendar-16',
  car: 'drive-thru-16 curbside-24 drivethru-color',
  check: 'check-24',
  'chevron-down': 'dropdown-down-16',
  'chevron-right': 'chevron-right-24',
  'chevron-up': 'dropdown-up-16',
  'circle-exclamation-point': 'alert-16',
  'circle-x': 'cancel-circled',
  clock: 'clock-16 clock-24',
  'credit-card': 'payments-32',
  eye: 'eye-32',
  'eye-off': 'eye-off-32',
  gift: 'gift giftcard-32',
  hamburger: 'burger burger-primary order-32 order-unselected order-active',
  heart: 'favorite-default-24 favorite-32',
  house: 'home-32 home-unselected home-active',
  info: 'info-16',
  list: 'list-24',
  lock: 'lock',
  'log-out': 'sign-out-24',
  mail: 'email-32',
  map: 'map-24',
  'map-pin': 'location-16 location-24 location-32 location-60',
  menu: 'menu-24',
  minus: 'minus-16 minus-24',
  navigation: 'location-arrow-24',
  pencil: 'edit-24',
  'person-cycling': 'curbside-color',
  phone: 'phone-24',
  plus: 'plus-16 plus-24',
  'qr-code': 'code-32 my-code-unselected my-code-selected',
  receipt: 'receipt-24',
  scooter: 'delivery-16 delivery-24 delivery-color',
  search: 'search-16',
  'shopping-bag': 'pickup-16 bag-24 pickup-60 32cart takeout-color',
  star: 'earn-32 rewards-unselected rewards-active',
  store: 'store-24 24-skipline',
  trash: 'trash-24',
  'triangle-exclamation-point': 'warning-24',
  'user-round': 'user-24 account-32 account-unselected account-active',
  x: 'close close-16 close-24 close-32 32nav_exit',
};

/** Filled icons: the drawing, its fill and border colours, and the names. */
const FILLED = [
  ['heart', 'var(--maple)', 'var(--maple)', 'favorite-active-24 favorite-filled-32'],
  ['map-pin', 'var(--maple-blush)', 'var(--maple)', 'location-filled-40'],
  ['star', 'currentColor', 'currentColor', 'star-flat star-black reward-history-star'],
  ['star', 'var(--syrup)', 'var(--syrup)', 'star-yellow'],
  ['star', 'var(--syrup)', 'var(--bark)', 'star-yellow-border'],
];

/** Logos of social networks and cards. Only cards have their own colours. */
const NETWORKS = {
  Apple: 'apple',
  Facebook: 'facebook-24 social-facebook',
  Instagram: 'instagram-24 social-instagram',
  Pinterest: 'pinterest-24',
  X: 'twitter-24 social-twitter',
  Youtube: 'social-youtube',
};
/**
 * A key completes the name of an export of simple-icons, so its capitals count: "Visa" is looked
 * up as siVisa. A key without such an export throws before the sprite is written.
 */
const CARDS = {
  Americanexpress: 'amex-24',
  Discover: 'discover-24',
  Mastercard: 'mastercard-24',
  Visa: 'visa-24',
};

/**
 * Returns an array with a full copy of the content for each name, so "check-24" gives one symbol
 * and "clock-16 clock-24" two. Names are split at single spaces: a double space would make a
 * symbol with an empty id. An id belongs in one table only, because a reference finds just one of
 * its symbols.
 */
const symbol = (names, content, attributes = '', box = '0 0 24 24') =>
  names.split(' ').map((name) => `<symbol id="${name}" viewBox="${box}" ${attributes}>${content}</symbol>`);

/**
 * Returns one string for each shape, unjoined, because ownDrawings() takes a single shape out of
 * the list. The pair "circle" with cx 12 and r 3 becomes <circle cx="12" r="3"/>. A drawing that
 * lucide doesn't have throws here.
 */
const shapes = (drawing) =>
  drawings[drawing].map(([tag, values]) => {
    const attributes = Object.entries(values).map(([name, value]) => `${name}="${value}"`);
    return `<${tag} ${attributes.join(' ')}/>`;
  });
/**
 * Colours and stroke stand on the symbol, and the shapes inherit them unless they carry their own.
 */
const drawn = (names, drawing, colours) =>
  symbol(
    names,
    shapes(drawing).join(''),
    `${colours} stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"`,
  );

/** Draws the icons that the icon sets don't have, or not in colour. */
function ownDrawings() {
  const edge = 'stroke="var(--color-field-line)"';
  // This tag and the ring are left open: the caller adds the missing colours and closes them. With
  // half of the 1.5 stroke outside, the edge runs from 0.25 to 23.75 and isn't clipped by the box
  // of 24.
  const box = '<rect x="1" y="1" width="22" height="22" rx="6" stroke-width="1.5"';
  // The fill is already set, so callers add only a stroke: a repeated attribute would make the SVG
  // invalid.
  const ring = '<circle cx="12" cy="12" r="11" stroke-width="1.5" fill="var(--paper)"';
  const tick =
    '<path d="m7 12.4 3.4 3.4 6.8-7" fill="none" stroke="var(--paper)" stroke-width="2" stroke-linecap="round"/>';
  // Only the first shape is taken. In "three-stars" the outer ones span 0 to 24 and 71 to 95, and
  // the middle one, 24 wide and scaled by 1.8, spans 26 to 69.2, hence the box 95 wide.
  const [star] = shapes('star');
  // The symbol takes the viewBox from this file and everything from its first path to its last
  // "/>", across line breaks. Without a match the script throws.
  const logo = read(`${images}/logo.svg`);
  // Each call gives an array of symbols, so the list is flattened at the end.
  return [
    symbol('checkbox-default-16 checkbox-default-24', `${box} fill="var(--paper)" ${edge}/>`),
    symbol('checkbox-active-16 checkbox-active-24', `${box} fill="var(--maple)" stroke="var(--maple)"/>${tick}`),
    symbol(
      'checkbox-disabled-16 checkbox-disabled-24',
      `${box} fill="var(--color-muted)" ${edge} stroke-opacity=".4"/>`,
    ),
    symbol('radio-default-24', `${ring} ${edge}/>`),
    symbol(
      'radio-active radio-active-24',
      `${ring} stroke="var(--maple)"/><circle cx="12" cy="12" r="6.5" fill="var(--maple)"/>`,
    ),
    symbol(
      'three-stars',
      `<g transform="translate(0 17)">${star}</g><g transform="translate(26) scale(1.8)">${star}</g><g transform="translate(71 17)">${star}</g>`,
      'fill="var(--syrup)" stroke="var(--syrup)" stroke-width="2.2" stroke-linejoin="round"',
      '0 0 95 43',
    ),
    symbol(
      'leaf',
      `<path d="${read(`${images}/favicon.svg`).match(/ d="(.*?)"/)[1]}"/>`,
      'fill="currentColor"',
      '0 0 100 100',
    ),
    symbol('logo', logo.match(/<path.*\/>/s)[0], '', logo.match(/viewBox="(.*?)"/)[1]),
    symbol(
      'google',
      '<path fill="#4285f4" d="M22.56 12.25c0-.78-.07-1.53-.2-2.25H12v4.26h5.92c-.26 1.37-1.04 2.53-2.21 3.31v2.77h3.57c2.08-1.92 3.28-4.74 3.28-8.09z"/>' +
        '<path fill="#34a853" d="M12 23c2.97 0 5.46-.98 7.28-2.66l-3.57-2.77c-.98.66-2.23 1.06-3.71 1.06-2.86 0-5.29-1.93-6.16-4.53H2.18v2.84C3.99 20.53 7.7 23 12 23z"/>' +
        '<path fill="#fbbc05" d="M5.84 14.09c-.22-.66-.35-1.36-.35-2.09s.13-1.43.35-2.09V7.07H2.18C1.43 8.55 1 10.22 1 12s.43 3.45 1.18 4.93z"/>' +
        '<path fill="#ea4335" d="M12 5.38c1.62 0 3.06.56 4.21 1.64l3.15-3.15C17.45 2.09 14.97 1 12 1 7.7 1 3.99 3.47 2.18 7.07l3.66 2.84c.87-2.6 3.3-4.53 6.16-4.53z"/>',
    ),
  ].flat();
}

/**
 * Hands over the names first, as symbol() expects them. FILLED is an array of rows and goes
 * without this, since "star" occurs there several times and an object holds a key only once.
 */
const each = (table, draw) => Object.entries(table).flatMap(([drawing, names]) => draw(names, drawing));
const mark = (names, name, fill) => symbol(names, `<path d="${marks[`si${name}`].path}"/>`, `fill="${fill}"`);
/**
 * All symbols are built before anything is written, so an error in a table leaves the former
 * sprite as it was.
 */
const symbols = [
  // Line icons have no fill, so that styles can set one, as for the active tab.
  ...each(LINES, (names, drawing) => drawn(names, drawing, 'stroke="currentColor"')),
  ...FILLED.flatMap(([drawing, ground, border, names]) => drawn(names, drawing, `fill="${ground}" stroke="${border}"`)),
  ...each(NETWORKS, (names, name) => mark(names, name, 'currentColor')),
  ...each(CARDS, (names, name) => mark(names, name, `#${marks[`si${name}`].hex}`)),
  ...ownDrawings(),
];
// Replaces the whole file, so a change made by hand in the sprite is lost with the next run.
writeFileSync(`${images}/sprite.svg`, `<svg xmlns="http://www.w3.org/2000/svg">\n${symbols.join('\n')}\n</svg>\n`);
// Counts symbols, not drawings: a row with five names counts as five.
console.log(`${symbols.length} icons drawn.`);
