import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { CoreEnvironment } from '../settings/core-environment';

/** What a caller may change about a modal: always, and on narrow windows besides. */
export interface ResponsiveModalOptions {
  default?: Partial<IonicModalOptions>;
  mobile?: Partial<IonicModalOptions>;
}

/** The name that menu and product pages have for it. */
export type ModalOptions = ResponsiveModalOptions;

/** Lays the caller's wishes over the options that a modal has of its own. */
export function resolveModalOptions(own: IonicModalOptions, overrides: ResponsiveModalOptions = {}): IonicModalOptions {
  const narrow = window.innerWidth < (CoreEnvironment.modalMobileBreakpoint ?? 1024);
  return { ...own, ...overrides.default, ...(narrow ? overrides.mobile : undefined) };
}
