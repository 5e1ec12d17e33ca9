/** 1234567 as "1,234,567". */
export function groupDigits(value: number): string {
  return value.toLocaleString('en-US');
}
