import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, timer } from 'rxjs';
import { AlertModalConfig } from '../../core/models/alert-modal-config.model';
import { ModalController } from '../../core/native/modal-controller.adapter';
import { AlertService } from '../../core/shell/alert.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppStateActions } from '../../core/state/app-state-actions.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';

/** By then the first page has loaded. */
const PREPARE_AFTER_MS = 5000;

/** Shows the alerts that pages ask for through the store, one at a time: the next can come when `openAlert` is off again. */
@Injectable({ providedIn: 'root' })
export class AlertWatcher {
  private readonly selectors = inject(AppStateSelectors);
  private readonly actions = inject(AppStateActions);
  private readonly alerts = inject(AlertService);
  private readonly nativeShell = inject(NativeShellService);
  private readonly modals = inject(ModalController);
  private readonly destroyRef = inject(DestroyRef);

  start(): void {
    this.selectors.openAlert.pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef)).subscribe(() => this.show());
    const later = timer(PREPARE_AFTER_MS).pipe(takeUntilDestroyed(this.destroyRef));
    later.subscribe(() => Promise.all([loadDialog(), this.modals.load()]).catch(() => undefined));
  }

  private show(): void {
    const { alertContent: alert, shownModals } = this.selectors.now();
    // Whoever skips an alert must close it, or no later one would ever show.
    if (!alert || (alert.name && shownModals?.includes(alert.name))) return this.actions.closeAlertModal();
    if (alert.once && alert.name) this.actions.shownModal(alert.name);
    void (isNative(alert) ? this.nativeShell.constructIonAlert(alert) : this.showDialog(alert));
  }

  private async showDialog(alert: AlertModalConfig): Promise<void> {
    try {
      await this.alerts.constructIonModal(alert, await loadDialog());
    } catch {
      this.actions.closeAlertModal();
      alert.callback?.(false);
    }
  }
}

/** Many alerts tell of a lost connection, and then it would be too late to fetch the dialog's own code. */
async function loadDialog() {
  return (await import('./custom-alert.component')).CustomAlertComponent;
}

function isNative({ ionAlert, forceIonAlert }: AlertModalConfig): boolean {
  return !!forceIonAlert || (!!ionAlert && (!!Environment.isMobileApp || !!Environment.isKiosk));
}
