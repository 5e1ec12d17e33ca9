import { firstValueFrom, fromEvent, race, timer } from 'rxjs';

const PATIENCE_MS = 5000;

/** For a look at what became of a lost answer: it would be lost too as long as the device has no connection. */
export async function connectionBack(): Promise<void> {
  if (!navigator.onLine) await firstValueFrom(race(fromEvent(window, 'online'), timer(PATIENCE_MS)));
}
