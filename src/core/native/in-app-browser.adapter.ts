import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor, PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { Observable, ReplaySubject, Subject } from 'rxjs';

interface InAppBrowserPlugin {
  open(options: { url: string; options: string }): Promise<void>;
  close(): Promise<void>;
  addListener(event: 'loadstart', listener: (event: { url: string }) => void): Promise<PluginListenerHandle>;
  addListener(event: 'exit', listener: () => void): Promise<PluginListenerHandle>;
}

/** The browser that `InAppBrowser.open` shows. */
export interface InAppBrowserWindow {
  /** The URLs of the pages that it loads. In a web browser, other hosts' URLs are missing. */
  readonly loadStart: Observable<string>;
  /** Emits once when the browser is closed or can't open, also to late subscribers. */
  readonly exit: Observable<void>;
  close(): void;
}

const plugin = registerPlugin<InAppBrowserPlugin>('InAppBrowser');
const LOOK_MS = 250;

/** Opens a page over the phone app. In a browser, opens a new window instead. */
@Injectable({ providedIn: 'root' })
export class InAppBrowser {
  private readonly zone = inject(NgZone);

  /** Options in the plug-in's format: "location=no,clearcache=yes". */
  open(url: string, options = 'location=no'): InAppBrowserWindow {
    return Capacitor.isNativePlatform() ? this.openNative(url, options) : this.openWindow(url);
  }

  private openNative(url: string, options: string): InAppBrowserWindow {
    const loadStart = new Subject<string>();
    const exit = new ReplaySubject<void>(1);
    const listeners = [
      plugin.addListener('loadstart', (event) => this.zone.run(() => loadStart.next(event.url))),
      plugin.addListener('exit', () => this.zone.run(end)),
    ];
    const end = () => {
      for (const listener of listeners) listener.then((handle) => handle.remove()).catch(() => undefined);
      finish(loadStart, exit);
    };
    Promise.all(listeners)
      .then(() => plugin.open({ url, options }))
      .catch(end);
    return { loadStart, exit, close: () => void plugin.close().catch(end) };
  }

  /** Doesn't report the URLs of other hosts, because they can't be read. */
  private openWindow(url: string): InAppBrowserWindow {
    const loadStart = new Subject<string>();
    const exit = new ReplaySubject<void>(1);
    const opened = window.open(url, '_blank');
    let last = '';
    const look = () => {
      const address = opened && !opened.closed ? readAddress(opened) : undefined;
      if (address && address !== last) this.zone.run(() => loadStart.next((last = address)));
      if (opened && !opened.closed) return;
      clearInterval(timer);
      this.zone.run(() => finish(loadStart, exit));
    };
    const timer = this.zone.runOutsideAngular(() => setInterval(look, LOOK_MS));
    return { loadStart, exit, close: () => opened?.close() };
  }
}

function readAddress(opened: Window): string {
  try {
    return opened.location.href;
  } catch {
    return '';
  }
}

function finish(loadStart: Subject<string>, exit: Subject<void>): void {
  exit.next();
  exit.complete();
  loadStart.complete();
}
