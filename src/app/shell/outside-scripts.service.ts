import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { startTagManager } from '../../core/analytics/tag-manager';
import { TemplateService } from '../../core/util/template.service';
import { Environment } from '../settings/environment';

/** Global variables that the external scripts read. */
interface ScriptGlobals {
  smgETrackParams?: { subscriptionId?: string };
  smgConfigData?: object;
}

/** The external scripts that start with the app. */
@Injectable({ providedIn: 'root' })
export class OutsideScripts {
  private readonly templates = inject(TemplateService);
  private readonly router = inject(Router);
  private readonly page = window as ScriptGlobals;
  private hasFeedback = false;

  startTagManager(): void {
    startTagManager(this.templates, this.router);
  }

  /** Starts the survey for guests. */
  startFeedback(): void {
    if (this.hasFeedback || !Environment.smgFeedbackUrl) return;
    this.hasFeedback = true;
    this.page.smgETrackParams = { subscriptionId: Environment.smgSubscriptionId };
    this.page.smgConfigData = {};
    void this.templates.loadScript(Environment.smgFeedbackUrl);
  }
}
