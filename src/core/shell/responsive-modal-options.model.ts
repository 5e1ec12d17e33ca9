import type { ModalOptions } from '@ionic/angular';
import { CoreEnvironment } from '../settings/core-environment';

/** What a caller may change about a modal: always, and on narrow windows besides. */
export interface ResponsiveModalOptions {
  default?: Partial<ModalOptions>;
  mobile?: Partial<ModalOptions>;
}

/** Lays the caller's wishes over the options that a modal has of its own. */
export function resolveModalOptions(own: ModalOptions, wishes: ResponsiveModalOptions = {}): ModalOptions {
  const narrow = window.innerWidth < (CoreEnvironment.modalMobileBreakpoint ?? 1024);
  return { ...own, ...wishes.default, ...(narrow ? wishes.mobile : undefined) };
}
