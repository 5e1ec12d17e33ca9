import { Injectable, NgZone, inject } from '@angular/core';
import { PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { Observable, catchError, defer, ignoreElements, merge, of, switchMap } from 'rxjs';
import { pluginEvents } from './plugin-events';

interface InstallProgress {
  state: number;
}

interface BarcodeScannerPlugin {
  requestPermissions(): Promise<{ camera: string }>;
  scan(): Promise<{ barcodes: { rawValue?: string }[] }>;
  isGoogleBarcodeScannerModuleAvailable(): Promise<{ available: boolean }>;
  installGoogleBarcodeScannerModule(): Promise<void>;
  addListener(event: string, listener: (progress: InstallProgress) => void): Promise<PluginListenerHandle>;
}

const plugin = registerPlugin<BarcodeScannerPlugin>('BarcodeScanner');
const COMPLETED = 4;

/** Reads barcodes with the phone's camera. */
@Injectable({ providedIn: 'root' })
export class BarcodeScanner {
  private readonly installed = pluginEvents<boolean>(inject(NgZone), (emit) =>
    plugin.addListener('googleBarcodeScannerModuleInstallProgress', ({ state }) => emit(state === COMPLETED)),
  );

  /** Whether Android can scan. Subscribing installs the required module if it is missing, which takes a while. */
  readonly isReady: Observable<boolean> = defer(() => plugin.isGoogleBarcodeScannerModuleAvailable()).pipe(
    switchMap(({ available }) => (available ? of(true) : merge(this.installed, this.install()))),
    catchError(() => of(false)),
  );

  async requestCamera(): Promise<boolean> {
    const { camera } = await plugin.requestPermissions();
    return camera === 'granted' || camera === 'limited';
  }

  /** The first barcode that was read, if any. */
  async scan(): Promise<string | undefined> {
    return (await plugin.scan()).barcodes[0]?.rawValue;
  }

  /** Emits nothing. `installed` emits the result. */
  private install(): Observable<never> {
    return defer(() => plugin.installGoogleBarcodeScannerModule()).pipe(ignoreElements());
  }
}
