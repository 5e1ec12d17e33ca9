/**
 * Fetches code that comes with its first use. A browser never asks again for a module that it could not get, so a second
 * try, and each later one, goes to an address of its own.
 */
export async function onDemand<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load();
  } catch (failure) {
    const [address] = /https?:\S+\.js/.exec(String(failure)) ?? [];
    return address ? import(/* @vite-ignore */ `${address}?${Date.now()}`) : load();
  }
}
