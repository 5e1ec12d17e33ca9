import { storeText } from './browser-storage';
import { SECOND } from './within';

/** How far the platform's clock is ahead of the device's, in milliseconds. Stored for other tabs and the next start. */
const KEY = 'platform-clock-ahead';

const ahead = () => Number(localStorage.getItem(KEY));

/**
 * Returns the platform's time in milliseconds since 1970. Use it to compare with times from the platform, because the
 * device's clock may be wrong. Returns the device's time if the app can't read the platform's.
 */
export function platformNow(): number {
  return Date.now() + ahead();
}

/**
 * Corrects the platform's time with the `date` of a response, in whole seconds. `sentAt` is the device's time of the
 * request: the response may have arrived while the device was inactive, so `date` can be any moment since then.
 */
export function correctPlatformTime(date: number, sentAt: number): void {
  const [least, most] = [date - Date.now(), date + SECOND - sentAt];
  storeText(localStorage, KEY, String(Math.max(least, Math.min(most, ahead()))));
}
