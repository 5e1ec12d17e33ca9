import { firstValueFrom, fromEvent, race, timer } from 'rxjs';

const PATIENCE_MS = 5000;

/** Waits for a connection, but at most five seconds. Call it before you check the result of a lost request. */
export async function waitForConnection(): Promise<void> {
  if (!navigator.onLine) await firstValueFrom(race(fromEvent(window, 'online'), timer(PATIENCE_MS)));
}
