/** Rounds to cents, half a cent up. 7.5 % of 27.40 is 2.06, although the floating-point product is below 2.055. */
export const cents = (amount: number) => Math.round(amount * 100 + 1e-7) / 100;

export const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
