/** Rounded to whole cents. */
export const cents = (amount: number) => Math.round((amount + Number.EPSILON) * 100) / 100;

export const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
