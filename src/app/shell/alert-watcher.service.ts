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

/**
 * Shows the alerts that pages request through the state, one at a time. The next one can open when `openAlert` is
 * `false` again.
 */
@Injectable({ providedIn: 'root' })
export class AlertWatcher {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly alerts = inject(AlertService);
  private readonly nativeShell = inject(NativeShellService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly firstPage = inject(FirstPage);
  private current?: AlertModalConfig;

  start(): void {
    const { openAlert, alertContent } = this.selectors;
    openAlert
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((isOpen) => (isOpen ? this.show() : (this.current = undefined)));
    // An alert that is requested while another is open is never shown, but its caller waits for a result.
    alertContent
      .pipe(
        filter((alert) => !!this.current && alert !== this.current),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((alert) => alert?.callback?.(false));
    void this.firstPage.isThere.then(() => this.prepare());
  }

  /** Loads the code for alerts early, because it can't be loaded after a lost connection. */
  private prepare(): void {
    this.alerts.load().catch(() => undefined);
    if (usesNativeAlerts()) this.nativeShell.alertController.load().catch(() => undefined);
  }

  private show(): void {
    const { alertContent: alert, shownModals } = this.selectors.now();
    if (!alert || (alert.name && shownModals?.includes(alert.name))) {
      // Set `openAlert` to `false`, otherwise no later alert would be shown.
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
