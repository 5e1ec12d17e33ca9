import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

interface NavigationLauncherPlugin {
  navigate(options: { destination: string; destinationName: string; app: 'user_select' }): Promise<void>;
}

const plugin = registerPlugin<NavigationLauncherPlugin>('NavigationLauncher');

/** The phone's navigation apps. */
@Injectable({ providedIn: 'root' })
export class NavigationLauncher {
  /** The phone asks which app to use. Ignores failures, for example if the guest cancels. */
  chooseApp(destination: string, destinationName: string): void {
    plugin.navigate({ destination, destinationName, app: 'user_select' }).catch(() => undefined);
  }
}
