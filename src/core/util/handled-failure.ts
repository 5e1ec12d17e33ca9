const failures = new WeakSet<object>();

/** Marks a failure that must not be shown, for example because the guest already knows it. */
export function markAsHandled(failure: unknown): void {
  const body = (failure as { error?: unknown } | null)?.error;
  // Some callers get only the body.
  for (const part of [failure, body]) if (part instanceof Object) failures.add(part);
}

export function isHandled(failure: unknown): boolean {
  return failure instanceof Object && failures.has(failure);
}
