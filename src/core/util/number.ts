declare global {
  interface Number {
    /** This number rounded to `digits` places; exact halves go up. */
    toFixedNumber(digits: number, base?: number): number;
    /** This amount rounded to cents. */
    toUSD(): number;
  }
}

/** The number rounded to `digits` places; exact halves go up. */
export function toFixedNumber(value: number, digits: number, base = 10): number {
  const factor = Math.pow(base || 10, digits);
  return Math.round(value * factor) / factor;
}

/** The amount rounded to cents. */
export function toUSD(value: number): number {
  return Number(toFixedNumber(value, 2).toFixed(2));
}

export function toRadians(degrees: number): number {
  return (degrees * Math.PI) / 180;
}

/** Adds `toFixedNumber` and `toUSD` to all numbers. Call it once, before the app starts. */
export function installNumberHelpers(): void {
  Number.prototype.toFixedNumber = function (digits, base) {
    return toFixedNumber(Number(this), digits, base);
  };
  Number.prototype.toUSD = function () {
    return toUSD(Number(this));
  };
}
