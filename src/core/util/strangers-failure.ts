const failures = new WeakSet<object>();

/** For a failure that belongs to a member who has left meanwhile: whoever is here now has not asked for it. */
export function markAsStrangers(failure: unknown): void {
  const body = (failure as { error?: unknown } | null)?.error;
  // Who tells of it may have been given its body alone.
  for (const part of [failure, body]) if (part instanceof Object) failures.add(part);
}

export function isStrangers(failure: unknown): boolean {
  return failure instanceof Object && failures.has(failure);
}
