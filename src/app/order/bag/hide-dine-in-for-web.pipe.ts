import { Pipe, PipeTransform } from '@angular/core';
import { HandoffMode } from '../../../core/models/basket-mode';
import { Environment } from '../../settings/environment';

/** Nobody dines in by phone: despite its name it is the phone app that leaves the mode out. */
@Pipe({ name: 'hideDineInForWeb' })
export class HideDineInForWebPipe implements PipeTransform {
  transform(modes?: HandoffMode[] | null): HandoffMode[] {
    return (modes ?? []).filter((mode) => mode !== 'dinein' || !Environment.isMobileApp);
  }
}
