/** Returns 1234567 as "1,234,567", and a dash for a number that isn't loaded yet. */
export function groupDigits(value: number | undefined): string {
  return value?.toLocaleString('en-US') ?? '–';
}
