import { Injectable, Injector, Type, inject, runInInjectionContext } from '@angular/core';
import { PopoverComponent } from './popover.component';

const SHOWN_FOR = 3000;

/** Shows short messages that close by themselves. */
@Injectable({ providedIn: 'root' })
export class PopoverService {
  private readonly injector = inject(Injector);

  async presentPopover(
    event: Event | null | undefined,
    title: string,
    message: string,
    icon = 'gift',
    cssClass = 'anchor-top-right',
    component: Type<unknown> = PopoverComponent,
  ): Promise<void> {
    // Loads Ionic's code for popovers on demand.
    const file = await import('@ionic/angular/popover-controller').catch(() => undefined);
    if (!file) return;
    const controller = runInInjectionContext(this.injector, () => new file.PopoverController());
    const popover = await controller.create({
      component,
      componentProps: { title, message, icon },
      event: event ?? undefined,
      cssClass,
      translucent: false,
      animated: false,
      showBackdrop: false,
      // A popover is only a message, so the focus doesn't move.
      focusTrap: false,
      keyboardClose: false,
      htmlAttributes: { 'aria-modal': null },
    });
    await popover.present();
    setTimeout(() => void popover.dismiss(), SHOWN_FOR);
  }
}
