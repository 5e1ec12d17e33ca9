import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { CoreEnvironment } from '../settings/core-environment';

/** A caller's changes to a modal's options: `default` always, `mobile` also on narrow windows. */
export interface ResponsiveModalOptions {
  default?: Partial<IonicModalOptions>;
  mobile?: Partial<IonicModalOptions>;
}

/** Another name of the same type. */
export type ModalOptions = ResponsiveModalOptions;

/** Merges the caller's options into the modal's own. */
export function resolveModalOptions(own: IonicModalOptions, overrides: ResponsiveModalOptions = {}): IonicModalOptions {
  const narrow = window.innerWidth < (CoreEnvironment.modalMobileBreakpoint ?? 1024);
  return { ...own, ...overrides.default, ...(narrow ? overrides.mobile : undefined) };
}
