import { CardFieldLook } from '../../../core/checkout/card-provider';

const TAKEN_OVER = [
  'color',
  'font-family',
  'font-size',
  'font-weight',
  'line-height',
  'padding-top',
  'padding-right',
  'padding-bottom',
  'padding-left',
];

/** Copies the text style of `field` for the provider's card fields. This app draws their background and border. */
export function cardFieldStyle(field: Element): CardFieldLook {
  const ours = getComputedStyle(field);
  const copied = TAKEN_OVER.map((name) => `${name}: ${ours.getPropertyValue(name)}`);
  const style = ['box-sizing: border-box; width: 100%; height: 100%; border: 0; background: none', ...copied].join(
    '; ',
  );
  return { styles: { cardNumber: style, cvv: style }, placeholders: { cardNumber: '', cvv: '' } };
}
