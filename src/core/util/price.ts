const DOLLARS = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' });

/** Returns an amount as text, such as "$1,234.50". */
export const price = (amount: number): string => DOLLARS.format(amount);
