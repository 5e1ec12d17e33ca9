import { HANDOFF_NAMES } from '../i18n/handoff-names';
import { Texts } from '../i18n/texts';
import { Basket } from '../models/basket.model';

/** Names the new hand-off, such as "Now Pick Up instead of Curbside"; empty if guests see the same one as before. */
export function handoffChangeText(text: Texts, before: Basket, after: Basket): string {
  const [old, now] = [before, after].map(({ deliverymode }) => text(HANDOFF_NAMES.address[deliverymode]));
  return now === old ? '' : `Now ${now} instead of ${old}`;
}
