import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { startTagManager } from '../../core/analytics/tag-manager';
import { TemplateService } from '../../core/util/template.service';
import { Environment } from '../settings/environment';

/** What the outside scripts read from the page. */
interface ScriptGlobals {
  smgETrackParams?: { subscriptionId?: string };
  smgConfigData?: object;
}

/** The scripts of outside services that the root component starts. */
@Injectable({ providedIn: 'root' })
export class OutsideScripts {
  private readonly templates = inject(TemplateService);
  private readonly router = inject(Router);
  private readonly page = window as ScriptGlobals;
  private hasFeedback = false;

  startTagManager(): void {
    startTagManager(this.templates, this.router);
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
