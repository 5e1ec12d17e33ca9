export function omit<T extends object>(record: T, fields: readonly (keyof T)[]): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([key]) => !fields.includes(key as keyof T))) as Partial<T>;
}
