export function pause(milliseconds = 0): Promise<undefined> {
  return new Promise((done) => setTimeout(done, milliseconds));
}

/**
 * Resolves when the present changes are visible. In Angular's zone, this updates the app three times, so call it outside
 * while a page opens.
 */
export function nextFrame(): Promise<void> {
  return new Promise((begins) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(begins))));
}
