export function pause(milliseconds = 0): Promise<undefined> {
  return new Promise((done) => setTimeout(done, milliseconds));
}
