import { DOCUMENT, Injectable, inject } from '@angular/core';

interface ScriptAnswer {
  script: string;
  loaded: boolean;
  status: string;
}

/** Adds outside scripts to the page. */
@Injectable({ providedIn: 'root' })
export class TemplateService {
  /** Every script that is loaded or on its way, by its address. One that failed is not here, so it is asked for again. */
  readonly scripts: Record<string, { loaded: boolean } | undefined> = {};

  private readonly document = inject(DOCUMENT);

  /** Never rejects: `loaded` tells whether the script is there. */
  async loadScript(address: string): Promise<ScriptAnswer> {
    if (this.scripts[address]?.loaded) return { script: address, loaded: true, status: 'Already Loaded' };
    this.scripts[address] = { loaded: false };
    const loaded = await this.append(address);
    if (loaded) this.scripts[address] = { loaded };
    else delete this.scripts[address];
    return { script: address, loaded, status: loaded ? 'Loaded' : 'Failed' };
  }

  private append(address: string): Promise<boolean> {
    const element = this.document.createElement('script');
    element.type = 'text/javascript';
    element.src = address;
    return new Promise((answer) => {
      element.onload = () => answer(true);
      element.onerror = () => answer(false);
      this.document.head.appendChild(element);
    });
  }
}
