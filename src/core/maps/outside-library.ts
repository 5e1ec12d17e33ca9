import { pause } from '../util/pause';
import type { TemplateService } from '../util/template.service';
import { SECOND } from '../util/within';

const PATIENCE = 10 * SECOND;
const LOOK_EVERY = 100;

/**
 * Adds an external script to the page once, and returns the global object that the script defines. Waits for the
 * object, and rejects if it doesn't appear. The next call tries again.
 */
export async function loadOutsideLibrary<T>(scripts: TemplateService, address: string, globalName: string): Promise<T> {
  const { loaded } = await scripts.loadScript(address, { giveUpAfter: PATIENCE });
  const library = () => Reflect.get(window, globalName) as T | undefined;
  for (let waited = 0; loaded && !library() && waited < PATIENCE; waited += LOOK_EVERY) {
    await pause(LOOK_EVERY);
  }
  if (!loaded || !library()) throw new Error(`The library "${globalName}" did not load.`);
  return library()!;
}
