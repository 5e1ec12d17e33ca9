/*
 * Writes analytics events to the data layer, the list in the page that the tag manager reads.
 * initProvider() checks the settings and chooses the event builder, while init() starts the tag
 * manager and subscribes to the member's id without looking at the settings. logEvent() works on a
 * cleaned copy of the event, and push() is another name for it. Events can be written before the
 * script has loaded, because they wait in the list.
 */
import { DestroyRef, Injectable, Injector, inject, runInInjectionContext } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { DeviceInfo } from '../native/device-info.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { TemplateService } from '../util/template.service';
import { UtilService } from '../util/util.service';
import type { AnalyticsEventBuilder, BuiltEvent, LayerEvent } from './analytics-event-builder';
import { AnalyticsProviderBase, ProviderStart } from './analytics-provider.base';
import { isAccountEvent, reportedMember, reportedMembers } from './reported-member';
import { stripNullValues } from './strip-null-values';
import { clearDataLayer, pushToDataLayer, startTagManager } from './tag-manager';

/** Sends events to the page's tag manager. */
@Injectable({ providedIn: 'root' })
export class GorvelGtmService extends AnalyticsProviderBase {
  private readonly selectors = inject(AppStateSelectors);
  private readonly templates = inject(TemplateService);
  private readonly router = inject(Router);
  private readonly device = inject(DeviceInfo);
  private readonly util = inject(UtilService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);

  async initProvider({ force, builder }: ProviderStart = {}): Promise<boolean> {
    const isWanted = force || (CoreEnvironment.enableGTMTracking && CoreEnvironment.tagManagerIds);
    if (this.initialized || !isWanted) return this.initialized;
    this.eventBuilder = builder ?? (await this.defaultBuilder());
    return this.init();
  }

  /** Starts the tag manager once, and reports the member, also after each change. */
  init(): boolean {
    if (this.initialized) return true;
    // Set before the work below, without an `await` in between. Two calls of initProvider() that
    // both waited for a builder therefore start the tag manager once.
    this.initialized = true;
    startTagManager(this.templates, this.router);
    const members = reportedMembers(this.selectors).pipe(takeUntilDestroyed(this.destroyRef));
    members.subscribe((user_id) => pushToDataLayer({ user_id }));
    return true;
  }

  logEvent(event?: BuiltEvent): void {
    if (!event) return;
    const record: LayerEvent = stripNullValues(event);
    // Added after the null values were removed, so `null` stays in the record even in the phone
    // app. A "sign_out" event without a member in the state thus carries `user_id: null`. The
    // caller's event isn't changed, because the record is a copy.
    if (isAccountEvent(record.event)) record['user_id'] = reportedMember(this.selectors.now().authentication);
    // The tag manager merges each record with the previous one. So first remove the products of an earlier event.
    if (CoreEnvironment.supportsNullificationOfAnalyticsEcom && record['ecommerce']) {
      // Pushed directly, because stripNullValues() would remove this `null`.
      pushToDataLayer({ ecommerce: null });
    }
    pushToDataLayer(record);
  }

  /** Deletes sent events, to free memory. */
  forgetEvents(): void {
    clearDataLayer(this.templates);
  }

  push(event?: BuiltEvent): void {
    this.logEvent(event);
  }

  private async defaultBuilder(): Promise<AnalyticsEventBuilder> {
    // The tag manager's own setting wins. If it names another version, the GA3 builder is used
    // even when `gaEventBuilder` contains "4v2"; the general setting counts only if the first is
    // empty.
    const version = CoreEnvironment.gtmGAVersion || CoreEnvironment.gaEventBuilder;
    if (version?.includes('4v2')) {
      const { GA4v2EventBuilder } = await import('./ga4v2-event.builder');
      return runInInjectionContext(this.injector, () => new GA4v2EventBuilder('gtm'));
    }
    // These three don't depend on each other, so they run at the same time. Device and app details
    // may be absent, hence the `?.` below.
    const [{ GA3EventBuilder }, phone, app] = await Promise.all([
      import('./ga3-event.builder'),
      this.device.phone(),
      this.device.installedApp(),
    ]);
    return new GA3EventBuilder(this.util.getPlatform(), phone?.osVersion, app?.version);
  }
}
