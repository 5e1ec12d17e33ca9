/**
 * Fetches code that comes with its first use, and tries again when it doesn't come. Some browsers never ask again for a module
 * that they could not get: there a try goes to an address of its own.
 */
export async function onDemand<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load().catch(load);
  } catch (failure) {
    const [address] = /https?:\S+\.js/.exec(String(failure)) ?? [];
    if (!address) throw failure;
    return import(/* @vite-ignore */ `${address}?${Date.now()}`);
  }
}
