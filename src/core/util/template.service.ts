import { DOCUMENT, Injectable, inject } from '@angular/core';
import { within } from './within';

interface ScriptAnswer {
  script: string;
  loaded: boolean;
  status: string;
}

interface Script {
  loaded: boolean;
  /** Whether the script was loaded. All callers wait for this promise. */
  arrival: Promise<boolean>;
}

/** Adds external scripts to the page. */
@Injectable({ providedIn: 'root' })
export class TemplateService {
  /** Loaded and pending scripts by URL. A failed script is removed, so that the next call tries again. */
  readonly scripts: Record<string, Script | undefined> = {};

  private readonly document = inject(DOCUMENT);

  /** Never rejects: `loaded` is the result. The first call's `giveUpAfter` limits the wait, in milliseconds. */
  async loadScript(address: string, { giveUpAfter }: { giveUpAfter?: number } = {}): Promise<ScriptAnswer> {
    if (this.scripts[address]?.loaded) return { script: address, loaded: true, status: 'Already Loaded' };
    const script = (this.scripts[address] ??= { loaded: false, arrival: this.append(address, giveUpAfter) });
    script.loaded = await script.arrival;
    if (!script.loaded && this.scripts[address] === script) delete this.scripts[address];
    return { script: address, loaded: script.loaded, status: script.loaded ? 'Loaded' : 'Failed' };
  }

  private async append(address: string, giveUpAfter?: number): Promise<boolean> {
    const element = this.document.createElement('script');
    element.type = 'text/javascript';
    element.src = address;
    const arrival = new Promise<void>((loaded, failed) => {
      element.onload = () => loaded();
      element.onerror = failed;
      this.document.head.appendChild(element);
    });
    try {
      await (giveUpAfter ? within(giveUpAfter, arrival) : arrival);
      return true;
    } catch {
      element.remove();
      return false;
    }
  }
}
