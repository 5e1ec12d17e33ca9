const OPERATORS: Record<string, ((a: number, b: number) => boolean) | undefined> = {
  '=': (a, b) => a === b,
  '==': (a, b) => a === b,
  '===': (a, b) => a === b,
  '!=': (a, b) => a !== b,
  '!==': (a, b) => a !== b,
  '<': (a, b) => a < b,
  '<=': (a, b) => a <= b,
  '>': (a, b) => a > b,
  '>=': (a, b) => a >= b,
};

/** Compares versions number by number, so that "1.2" is before "1.10". Missing or invalid parts count as 0. */
export function compareVersions(a: string, operator: string, b: string): boolean {
  const [left, right] = [a, b].map((version) => version.split('.').map((part) => parseInt(part, 10) || 0));
  const length = Math.max(left.length, right.length);
  const differs = Array.from({ length }, (_, at) => at).find((at) => (left[at] ?? 0) !== (right[at] ?? 0)) ?? 0;
  return OPERATORS[operator]?.(left[differs] ?? 0, right[differs] ?? 0) ?? false;
}
