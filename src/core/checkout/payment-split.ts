import { toUSD } from '../util/number';
import { PaymentType } from './payment-container.model';

/** What the rules ask of a tile. */
export interface PayingTile {
  type: string;
  isSelected: boolean;
  /** Known once a gift card has been looked up. */
  giftCardData: { balance: number } | null;
}

/** How much of the total a tile pays, and how much of that is tip. */
export interface PaymentShare {
  amount: number;
  tip: number;
}

export interface PaymentSplit<Tile> {
  /** The chosen gift cards pay for everything; no other payment is needed. */
  covered: boolean;
  /** Only tiles that pay have one. */
  shares: Map<Tile, PaymentShare>;
}

/** These pay the whole order or nothing. */
const PAYS_ALONE: string[] = [PaymentType.PayInStore, PaymentType.External, PaymentType.Prepaid];

/** The chosen gift cards, the smallest balance first, so that as many as possible are used up. */
function giftCardsOf<Tile extends PayingTile>(tiles: readonly Tile[]): Tile[] {
  return tiles
    .filter(({ type, isSelected, giftCardData }) => type === PaymentType.GiftCard && isSelected && giftCardData)
    .sort((one, other) => balanceOf(one) - balanceOf(other));
}

const balanceOf = ({ giftCardData }: PayingTile) => giftCardData?.balance ?? 0;

function isCovered(giftCards: readonly PayingTile[], total: number): boolean {
  return giftCards.length > 0 && toUSD(giftCards.reduce((sum, card) => sum + balanceOf(card), 0)) >= total;
}

/** Shares the total and the tip in it: gift cards first, the rest goes to the one other payment. */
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

/** The tiles that have to be given up because `chosen` has just been chosen. */
export function givenUpFor<Tile extends PayingTile>(
  chosen: Tile,
  tiles: readonly Tile[],
  total: number,
  canSplit: boolean,
): Tile[] {
  const giftCards = giftCardsOf(tiles);
  const covered = isCovered(giftCards, total);
  const isGiftCard = chosen.type === PaymentType.GiftCard;
  const staysBeside = (other: Tile) => {
    if (!canSplit || PAYS_ALONE.includes(chosen.type) || PAYS_ALONE.includes(other.type)) return false;
    if (!covered) return isGiftCard || other.type === PaymentType.GiftCard;
    return isGiftCard && giftCards.includes(other);
  };
  return tiles.filter((tile) => tile !== chosen && tile.isSelected && !staysBeside(tile));
}
