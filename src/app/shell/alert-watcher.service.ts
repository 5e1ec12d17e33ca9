import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { AlertService } from '../../core/shell/alert.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { FirstPage } from '../../core/util/first-page.service';
import { Environment } from '../settings/environment';

/** Shows the alerts that pages ask for through the store, one at a time: the next can come when `openAlert` is off again. */
@Injectable({ providedIn: 'root' })
export class AlertWatcher {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly alerts = inject(AlertService);
  private readonly nativeShell = inject(NativeShellService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly firstPage = inject(FirstPage);
  /** The alert on screen. */
  private current?: AlertModalConfig;

  start(): void {
    const { openAlert, alertContent } = this.selectors;
    openAlert
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((isOpen) => (isOpen ? this.show() : (this.current = undefined)));
    // What is asked for meanwhile never shows, but its owner must not wait for an answer for ever.
    alertContent
      .pipe(
        filter((alert) => !!this.current && alert !== this.current),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((alert) => alert?.callback?.(false));
    void this.firstPage.isThere.then(() => this.prepare());
  }

  /** Many alerts tell of a lost connection, and then their code could not be fetched. */
  private prepare(): void {
    this.alerts.load().catch(() => undefined);
    if (usesNativeAlerts()) this.nativeShell.alertController.load().catch(() => undefined);
  }

  private show(): void {
    const { alertContent: alert, shownModals } = this.selectors.now();
    if (!alert || (alert.name && shownModals?.includes(alert.name))) {
      // Whoever skips an alert must close it, or no later one would ever show.
      this.actions.closeAlertModal();
      alert?.callback?.(false);
      return;
    }
    this.current = alert;
    if (alert.once && alert.name) this.actions.shownModal(alert.name);
    void (isNative(alert) ? this.nativeShell.constructIonAlert(alert) : this.showDialog(alert));
  }

  private async showDialog(alert: AlertModalConfig): Promise<void> {
    const canShow = await this.alerts.load().catch(() => null);
    await (canShow ? this.alerts.constructIonModal(alert) : this.nativeShell.constructIonAlert(alert));
  }
}

function isNative({ ionAlert, forceIonAlert }: AlertModalConfig): boolean {
  return !!forceIonAlert || (!!ionAlert && usesNativeAlerts());
}

function usesNativeAlerts(): boolean {
  return !!Environment.isMobileApp || !!Environment.isKiosk;
}
