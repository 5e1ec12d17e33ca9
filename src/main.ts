import { askAhead } from './app/api/ahead';
import { onDemand } from './core/util/on-demand';

// A small file, which runs while the app itself, fifty times larger, is still on its way.
const pictures = askAhead(location.pathname);
painted()
  .then(() => onDemand(() => import('./start')))
  // Until now they would have taken the line from the app; from now on it has work to do, and the line none.
  .then(async () => (await pictures).forEach((address) => (new Image().src = address)))
  .catch((error) => console.error(error));

/** Once the app is on the device it would begin at once, and nothing would show until it is done. A hidden page draws nothing. */
function painted(): Promise<unknown> {
  const frame = new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return Promise.race([frame, new Promise((done) => setTimeout(done, 100))]);
}
