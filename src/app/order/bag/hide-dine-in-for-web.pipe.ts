import { Pipe, PipeTransform } from '@angular/core';
import { Environment } from '../../settings/environment';

/** Nobody dines in by phone: despite its name it is the phone app that leaves the mode out. */
@Pipe({ name: 'hideDineInForWeb' })
export class HideDineInForWebPipe implements PipeTransform {
  transform(modes?: string[] | null): string[] {
    return (modes ?? []).filter((mode) => mode !== 'dinein' || !Environment.isMobileApp);
  }
}
