export function pause(milliseconds = 0): Promise<undefined> {
  return new Promise((done) => setTimeout(done, milliseconds));
}

/** Resolves when the present changes are visible. Call this outside Angular's zone, because frames would update the app. */
export function nextFrame(): Promise<void> {
  return new Promise((begins) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(begins))));
}
