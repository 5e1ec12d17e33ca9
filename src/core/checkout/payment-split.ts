import { toUSD } from '../util/number';
import { PaymentType } from './payment-container.model';

/** The data of a tile that the split needs. */
export interface PayingTile {
  type: string;
  isSelected: boolean;
  /** `null` until the balance of a gift card is loaded. */
  giftCardData: { balance: number } | null;
}

/** How much of the total a tile pays, and how much of that is tip. */
export interface PaymentShare {
  amount: number;
  tip: number;
}

export interface PaymentSplit<Tile> {
  /** Whether the selected gift cards pay for everything. */
  covered: boolean;
  /** Only selected tiles have a share. */
  shares: Map<Tile, PaymentShare>;
}

/** Payments that can't be combined with others. */
const NOT_COMBINABLE: string[] = [PaymentType.PayInStore, PaymentType.External, PaymentType.Prepaid];

/** Returns the selected gift cards, the smallest balance first, so that as many as possible are used up. */
function giftCardsOf<Tile extends PayingTile>(tiles: readonly Tile[]): Tile[] {
  return tiles
    .filter(({ type, isSelected, giftCardData }) => type === PaymentType.GiftCard && isSelected && giftCardData)
    .sort((one, other) => balanceOf(one) - balanceOf(other));
}

const balanceOf = ({ giftCardData }: PayingTile) => giftCardData?.balance ?? 0;

function isCovered(giftCards: readonly PayingTile[], total: number): boolean {
  return giftCards.length > 0 && toUSD(giftCards.reduce((sum, card) => sum + balanceOf(card), 0)) >= total;
}

/** Splits the total and the tip in it: first between the gift cards, then the rest to the other payment. */
export function paymentSplit<Tile extends PayingTile>(
  tiles: readonly Tile[],
  total: number,
  tip: number,
): PaymentSplit<Tile> {
  const rest = { amount: total, tip };
  const take = (most: number): PaymentShare => {
    const share = { amount: Math.min(most, rest.amount), tip: Math.min(most, rest.tip) };
    rest.amount = toUSD(rest.amount - share.amount);
    rest.tip = toUSD(rest.tip - share.tip);
    return share;
  };
  const giftCards = giftCardsOf(tiles);
  const shares = new Map(giftCards.map((tile) => [tile, take(balanceOf(tile))]));
  const covered = isCovered(giftCards, total);
  const other = tiles.find(({ type, isSelected }) => isSelected && type !== PaymentType.GiftCard);
  if (other && !covered) shares.set(other, take(Infinity));
  return { covered, shares };
}

/** Returns the tiles to deselect, because they can't be combined with `chosen`. */
export function tilesToDeselect<Tile extends PayingTile>(
  chosen: Tile,
  tiles: readonly Tile[],
  total: number,
  canSplit: boolean,
): Tile[] {
  const giftCards = giftCardsOf(tiles);
  const covered = isCovered(giftCards, total);
  const isGiftCard = chosen.type === PaymentType.GiftCard;
  const staysBeside = (other: Tile) => {
    if (!canSplit || NOT_COMBINABLE.includes(chosen.type) || NOT_COMBINABLE.includes(other.type)) return false;
    if (!covered) return isGiftCard || other.type === PaymentType.GiftCard;
    return isGiftCard && giftCards.includes(other);
  };
  return tiles.filter((tile) => tile !== chosen && tile.isSelected && !staysBeside(tile));
}
