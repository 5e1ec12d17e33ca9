/** Rounded to whole cents, half a cent up: 7.5 % of 27.40 are 2.06, though the product falls a hair short of 2.055. */
export const cents = (amount: number) => Math.round(amount * 100 + 1e-7) / 100;

export const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
