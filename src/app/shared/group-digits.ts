/** 1234567 as "1,234,567". A dash keeps the place of a number that isn't known yet. */
export function groupDigits(value: number | undefined): string {
  return value?.toLocaleString('en-US') ?? '–';
}
