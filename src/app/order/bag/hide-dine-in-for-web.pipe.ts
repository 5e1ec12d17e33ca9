import { Pipe, PipeTransform } from '@angular/core';
import { HandoffMode } from '../../../core/models/basket-mode';
import { Environment } from '../../settings/environment';

/** Removes dine-in from the modes in the phone app, despite the pipe's name. */
@Pipe({ name: 'hideDineInForWeb' })
export class HideDineInForWebPipe implements PipeTransform {
  transform(modes?: HandoffMode[] | null): HandoffMode[] {
    return (modes ?? []).filter((mode) => mode !== 'dinein' || !Environment.isMobileApp);
  }
}
