import { Injectable, inject } from '@angular/core';
import { TemplateService } from '../../core/util/template.service';
import { Environment } from '../settings/environment';

const TAG_MANAGER = 'https://www.googletagmanager.com/gtm.js';

/** What the outside scripts read from the page. */
interface ScriptGlobals {
  dataLayer?: unknown[];
  smgETrackParams?: { subscriptionId?: string };
  smgConfigData?: object;
}

/** The scripts of outside services that the root component starts. */
@Injectable({ providedIn: 'root' })
export class OutsideScripts {
  private readonly templates = inject(TemplateService);
  private readonly page = window as ScriptGlobals;
  private hasFeedback = false;

  startTagManager(): void {
    for (const id of Environment.tagManagerIds ?? []) {
      (this.page.dataLayer ??= []).push({ 'gtm.start': Date.now(), event: 'gtm.js' });
      void this.templates.loadScript(`${Environment.tagManagerScriptUrl ?? TAG_MANAGER}?id=${encodeURIComponent(id)}`);
    }
  }

  /** The survey that guests are asked to take. */
  startFeedback(): void {
    if (this.hasFeedback || !Environment.smgFeedbackUrl) return;
    this.hasFeedback = true;
    this.page.smgETrackParams = { subscriptionId: Environment.smgSubscriptionId };
    this.page.smgConfigData = {};
    void this.templates.loadScript(Environment.smgFeedbackUrl);
  }
}
