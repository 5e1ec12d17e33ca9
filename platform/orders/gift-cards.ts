import { cents } from '../ground/money';
import type { State } from '../ground/state';

const PIN = '1234';

/** The last four digits of a gift card are its initial balance in cents. */
export function giftBalance(state: State, cardnumber: string, pin: string) {
  const number = cardnumber.replace(/\D/g, '');
  if (number.length < 8) return { success: false, balance: 0, message: 'This gift card is unknown.' };
  if (needsPin(number) && pin !== PIN) return { success: false, balance: 0, message: 'The PIN is not right.' };
  const balance = cents(Number(number.slice(-4)) / 100 - (state.giftSpending.get(number) ?? 0));
  return { success: true, balance, message: null };
}

export const needsPin = (cardnumber: string) => !cardnumber.startsWith('6007');
