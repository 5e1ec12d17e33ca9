import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, Observable } from 'rxjs';
import { Restaurant } from '../models/restaurant.model';
import { NavigationLauncher } from '../native/navigation-launcher.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { NativeShellService } from './native-shell.service';

/** Opens directions to a restaurant. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly platform = inject(Platform);
  private readonly launcher = inject(NavigationLauncher);
  private readonly nativeShell = inject(NativeShellService);
  private readonly drawerIsOpen = new BehaviorSubject(false);

  locationDrawerIsOpen(): Observable<boolean> {
    return this.drawerIsOpen.asObservable();
  }

  setGlobalDrawerState(open: boolean): void {
    this.drawerIsOpen.next(open);
  }

  /** In the phone app, lets the guest choose a navigation app. On the web, opens a page with directions. */
  directionsClick({ streetaddress, city, state, name, directionsURL }: Restaurant): void {
    if (CoreEnvironment.isMobileApp && this.platform.is('hybrid')) {
      this.launcher.chooseApp(`${streetaddress} ${city}, ${state}`, name);
    } else {
      this.nativeShell.launchBrowser(directionsURL);
    }
  }
}
